/**
 * The tasks of the demo company, a line each: identifier, status and priority, days since it was created and days to its
 * end, those who work on it, labels, title. The first fifteen are on the board of Ines.
 */
export const rows = `
GF-118 | in_progress high     |  3   0 | 106 101 105         | Bug, Firmware           | Gauge stays silent after a cold restart
SV-36  | in_progress high     |  8   1 | 101 103             | Permits                 | Confirm the crane and the road permit for Ardle Bridge
RB-241 | todo high            |  6  -1 | 104 101 111 112     | Bug, Alerts             | Flood alert is sent twice
RB-236 | in_progress moderate | 10   6 | 101 102 108         | Charts                  | Compare two gauges on one chart
GF-112 | in_progress moderate | 14   8 | 101                 | Firmware, Power, Export | Show how many days the battery will last in the daily report
RB-229 | todo moderate        | 16  12 | 101 111             | Bug, Export             | Monthly CSV export is one hour off after the clocks change
SV-33  | todo moderate        | 17  15 | 103 101             | Field work              | Photos and access notes for the four upper Tarn sites, with the locked gate at Kessock weir and the key safe behind the pump house
GF-109 | todo moderate        | 21  21 | 101 106             | Firmware                | Pairing fails when two gauges are within a metre of each other
RB-233 | done moderate        | 13  -2 | 101 102             | Charts                  | Grey out readings older than a day on the map
GF-97  | todo low             | 37     | 101                 | Firmware                | Shorten the pairing light to three seconds
DM-12  | todo low             |  2  13 | 101 109 107 105 112 |                         | Label the spare gauges before the depot move
RB-205 | done low             | 43  -6 | 102 101             | Wording                 | Say “gauge”, not “station”, in the settings
       | todo                 |  9  19 | 101                 |                         | Renew the first-aid certificate
RB-244 | todo                 |  1     | 101 110             | Demo                    | Collect questions from the harbour authority
       | done                 | 10  -3 | 101                 |                         | Send this month’s mileage to Greta
GF-121 | todo high            |  1   7 | 106                 | Firmware                | Keep a week of readings while the mast is down
GF-104 | done high            | 36 -20 | 106                 | Firmware                | Measure again when two readings differ by more than 20 cm
GF-99  | done high            | 42 -27 | 104                 | Bug, Power              | Battery alarm comes one day too late
GF-115 | in_progress moderate | 10  15 | 104 106             | Firmware, Radio         | Send a new build in pieces and go on where the radio broke off
GF-106 | done moderate        | 31 -13 | 105                 | Power                   | Sleep longer below a fifth of the battery
GF-102 | done moderate        | 38     | 106 104 105         | Firmware                | Count restarts in the daily report
GF-92  | done low             | 52     | 106                 |                         | Name the log file after the site
GF-85  | canceled low         | 63     | 105                 |                         | Play a melody when the lid opens
GF-120 | todo                 |  2     | 105                 |                         | Try the short antenna in the cold chamber
RB-243 | todo high            |  2   9 | 104                 | Alerts                  | Ask for a second number before an alert goes out by phone
RB-242 | in_progress high     |  4   3 | 111                 | Bug                     | The map stays grey after a night with the page open
RB-240 | todo moderate        |  7     | 102                 | Charts                  | Draw the flood line where the chart ends
RB-239 | todo moderate        |  8  22 | 108                 | Export                  | Name the columns of an export in plain words
RB-238 | done moderate        |  9  -4 | 104                 | Bug                     | Sort rivers by name also when one begins with an accent
RB-237 | canceled low         | 10     | 102                 |                         | A dark map for the night shift
RB-235 | done moderate        | 11  -5 | 111 104             | Alerts                  | Say in the alert which gauge sent it
RB-232 | todo low             | 14     | 112                 | Wording                 | Explain “stale” where it first appears
RB-230 | done high            | 15 -12 | 104                 | Bug                     | Levels above ten metres lose their last digit
RB-227 | done moderate        | 18     | 102                 | Charts                  | Larger points on the chart for touch screens
RB-224 | in_progress moderate | 20  10 | 108                 | Charts                  | Show last year’s level behind this year’s
RB-221 | done low             | 23     | 112                 | Wording                 | Shorter text under the sign-in form
RB-218 | todo low             | 27     | 108                 |                         | Remember the river that was shown last
RB-214 | done moderate        | 33     | 111                 | Export                  | Exports of more than a year no longer time out
RB-210 | done high            | 39 -30 | 104 111             | Alerts                  | Send alerts also when the board itself is down
SV-35  | todo high            |  9   5 | 103                 | Permits                 | Ask the railway for an hour without trains
SV-34  | todo moderate        | 12  20 | 107                 |                         | Choose the day by the level, not by the calendar
SV-31  | done moderate        | 19  -8 | 109                 |                         | Two new ropes and a second life jacket
SV-30  | done low             | 21     | 103                 | Field work              | Write down who has which key
SV-28  | canceled low         | 26     | 103                 |                         | Visit the old mill by boat
DM-11  | in_progress moderate |  4  16 | 109                 |                         | Count the crates in hall 2
DM-10  | todo moderate        |  6  30 | 110                 |                         | Tell the post office the new address
DM-9   | todo low             |  7     | 112                 |                         | Find a home for the green sofa
DM-7   | done high            | 16 -10 | 109 105             |                         | Measure the door for the cold chamber
OL-2   | in_progress high     |  5  12 | 110 111             |                         | Answer the landlord
KT-3   | todo                 |  3     | 108                 |                         | A shelf for the soup bowls
KT-1   | done low             | 60     | 110                 |                         | More hooks by the door
MD-4   | in_progress high     |  4   6 | 202 203             | Monsoon                 | Check the gauges above the ghat before the rain
MD-3   | todo moderate        | 12  25 | 201                 | Monsoon                 | Print the flood levels for the school
`;

/**
 * The rows of the trash, read by the same `taskOf` as those above, but with a single number of
 * days: the missing second one leaves the task without an end. The position of a row decides its
 * ids and when it was deleted, which is 2, 13 and 24 days ago. Each task must be older than that,
 * as 5, 15 and 30 are; a fourth row would be deleted 35 days ago and needs a larger number. GF-117
 * and RB-231 are absent from the table above, so no identifier occurs twice. Every row needs at
 * least one person, since a blank cell is read as employee 0.
 */
export const deletedRows = `
GF-117 | todo low      |  5 | 101 106 | Firmware | Blink twice when the lid is closed
RB-231 | todo moderate | 15 | 104     |          | Import the old notebook of the mill
       | todo          | 30 | 101     |          | Bring back the borrowed umbrella
`;
