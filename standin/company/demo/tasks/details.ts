/** What some tasks say, and how they came to be what they are, by identifier. */

export const descriptions: Record<string, string> = {
  'GF-118': `Below −10 °C a gauge that loses power sometimes does not report again until someone presses the button on the post. In winter that can be a two-hour drive.

### How to see it

1. Cool the gauge to −12 °C for an hour.
2. Take the battery out for ten seconds and put it back.
3. Wait for the first reading. The log ends at \`modem: clock?\`

### Done when

- Twelve of twelve gauges report within a minute after the restart
- The daily report says that a restart took place
- The gauge at Ardle Bridge runs 4.2.1`,

  'RB-241': `When the water falls and rises again within ten minutes, everyone on call gets the same alert **twice**. The second one looks like a new flood.

| Night of | First alert | Second alert | Lowest level between |
| --- | --- | --- | --- |
| March 4 | 2:11 AM | 2:19 AM | 1.18 m |
| March 11 | 1:52 AM | 1:58 AM | 1.17 m |

### Why

One reading below \`alert.line\` is enough to close the alert:

\`\`\`python
def on_reading(alert, level):
    if level >= alert.line and not alert.open:
        send(alert)
    alert.open = level >= alert.line
\`\`\`

### Done when

- An alert stays open until the water was below the line for thirty minutes.
- The second message says “still above the line”.

> A river has waves. An alert should not.`,

  'SV-36': 'The crane needs the road for two hours. **Owen** has the number of the council.',
};

/**
 * One written line of a task's history, which `taskOf` turns into a `Change`. Only later lines use
 * `hoursAgo`: 18 becomes 1080 minutes before now, while the first line takes the creation time
 * from the task's row. Keep the two in step all the same, as 72 hours here and 3 days in the row
 * of GF-118. The `by` of the first line also becomes the creator, so RB-241 is created by 111
 * although 104 leads its row. A message is mere text: “changed status” changes nothing, and the
 * status itself must be written in the row.
 */
type Line = [by: number, hoursAgo: number, message: string];

/** The oldest first; the first line is about the task's creation. */
export const histories: Record<string, Line[]> = {
  'GF-118': [
    [105, 72, 'created the task'],
    [101, 48, 'assigned Tomasz Wrona'],
    [105, 18, 'updated the description'],
    [106, 2, 'changed status to In progress'],
    [106, 2, 'added label Firmware'],
  ],
  'RB-241': [
    [111, 144, 'created the task'],
    [101, 120, 'set priority to High'],
    [104, 24, 'added label Alerts'],
  ],
};
