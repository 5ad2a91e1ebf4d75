/** So many dialects were tried with all tests; 0 is the plain one. */
const TRIED = 11;

/** Each run has the company speak in other forms, and says how to have the same again. */
export default function chooseDialect(): void {
  const seed = Math.floor(Math.random() * TRIED);
  process.env.RIVIVE_DIALECT ||= JSON.stringify({ seed });
  console.log(`The company speaks as RIVIVE_DIALECT='${process.env.RIVIVE_DIALECT}' has it.`);
}
