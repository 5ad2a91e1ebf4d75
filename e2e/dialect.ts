/** The dialects in which the tests were tried; 0 is the plain one. Another joins them once they pass in it. */
const SEEDS = [0, 1, 4, 5];

/** Each run has the company speak in other forms, and says how to have the same again. */
export default function chooseDialect(): void {
  const seed = SEEDS[Math.floor(Math.random() * SEEDS.length)];
  process.env.RIVIVE_DIALECT ||= JSON.stringify({ seed });
  console.log(`The company speaks as RIVIVE_DIALECT='${process.env.RIVIVE_DIALECT}' has it.`);
}
