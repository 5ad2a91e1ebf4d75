/** The parts of a Word package that are the same in every document. */

const DECLARATION = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const OFFICE = 'http://schemas.openxmlformats.org';
const RELATIONSHIP = `${OFFICE}/officeDocument/2006/relationships`;
const WORD = `xmlns:w="${OFFICE}/wordprocessingml/2006/main"`;
const MIME = 'application/vnd.openxmlformats';
const WORD_MIME = `${MIME}-officedocument.wordprocessingml`;

/**
 * The type of the finished file. The main part inside the package is declared with a longer one
 * that ends in '.document.main+xml'.
 */
export const DOCX_MIME = `${WORD_MIME}.document`;

const wordPart = (name: string, content: string): string =>
  `${DECLARATION}<w:${name} ${WORD}>${content}</w:${name}>`;

/**
 * Part names begin at the root of the package with a slash, while the targets of relationships are
 * relative to the folder of their source: 'styles.xml' there is '/word/styles.xml' here.
 */
const override = (name: string, type: string): string =>
  `<Override PartName="/word/${name}.xml" ContentType="${WORD_MIME}.${type}+xml"/>`;

/**
 * Ids follow the position, from rId1. For the document, styles become rId1 and numbering rId2, so
 * a new target belongs at the end if the others are to keep their ids.
 */
const relationships = (...targets: [type: string, target: string][]): string => {
  const all = targets.map(
    ([type, target], n) =>
      `<Relationship Id="rId${n + 1}" Type="${RELATIONSHIP}/${type}" Target="${target}"/>`,
  );
  return `${DECLARATION}<Relationships xmlns="${OFFICE}/package/2006/relationships">${all.join('')}</Relationships>`;
};

const CONTENT_TYPES = [
  `${DECLARATION}<Types xmlns="${OFFICE}/package/2006/content-types">`,
  `<Default Extension="rels" ContentType="${MIME}-package.relationships+xml"/>`,
  '<Default Extension="xml" ContentType="application/xml"/>',
  override('document', 'document.main'),
  override('styles', 'styles'),
  override('numbering', 'numbering'),
  '</Types>',
].join('');

/** In half-points, for scripts that run to the left as well. */
const size = (value: number): string => `<w:sz w:val="${value}"/><w:szCs w:val="${value}"/>`;

/**
 * An empty `spacing` leaves out the paragraph properties, and the defaults of the document apply.
 * Every style made here is bold, in complex scripts too.
 */
const style = (id: string, name: string, spacing: string, run: string): string =>
  `<w:style w:type="paragraph" w:styleId="${id}"><w:name w:val="${name}"/>${
    spacing && `<w:pPr><w:spacing ${spacing}/></w:pPr>`
  }<w:rPr><w:b/><w:bCs/>${run}</w:rPr></w:style>`;

/**
 * The sizes come to 11 points for plain text, 20 for the title, and 15, 13 and 11.5 for the
 * headings. Paragraphs in the body choose a style by its id, such as 'Heading1', not by its name.
 */
export const DOCX_STYLES_XML = wordPart(
  'styles',
  [
    '<w:docDefaults>',
    `<w:rPrDefault><w:rPr><w:rFonts w:ascii="Calibri" w:hAnsi="Calibri" w:cs="Calibri"/>${size(22)}</w:rPr></w:rPrDefault>`,
    '<w:pPrDefault><w:pPr><w:spacing w:after="120" w:line="276" w:lineRule="auto"/></w:pPr></w:pPrDefault>',
    '</w:docDefaults>',
    style('Title', 'Title', 'w:after="240"', `<w:color w:val="12715B"/>${size(40)}`),
    style('Heading1', 'heading 1', 'w:before="240" w:after="120"', size(30)),
    style('Heading2', 'heading 2', 'w:before="200" w:after="100"', size(26)),
    style('Heading3', 'heading 3', '', size(23)),
  ].join(''),
);

/**
 * Four levels are defined, and the fourth repeats the sign of the first.
 */
const BULLETS = ['•', '◦', '▪', '•'].map((sign) => ['bullet', sign]);
/**
 * `%1` stands for the number of the first level, `%2` for that of the second. Each level shows
 * only its own, so a nested item reads 'a.' and not '1.a.'.
 */
const NUMBERS = ['decimal', 'lowerLetter', 'lowerRoman', 'decimal'].map((form, n) => [form, `%${n + 1}.`]);

/**
 * Indents are in twentieths of a point: 720 for the first level, half an inch, up to 2880 for the
 * fourth, with the sign hanging 360 to the left of the text. These definitions have to stand
 * before the `w:num` elements that refer to them. First numbers of 1 and 5 give two lists, numId 2
 * from 1 and numId 3 from 5, both using definition 1.
 */
const abstractNumbering = (id: number, levels: string[][]): string => {
  const all = levels.map(
    ([form, text], level) =>
      `<w:lvl w:ilvl="${level}"><w:start w:val="1"/><w:numFmt w:val="${form}"/><w:lvlText w:val="${text}"/><w:lvlJc w:val="left"/>` +
      `<w:pPr><w:ind w:left="${720 * (level + 1)}" w:hanging="360"/></w:pPr></w:lvl>`,
  );
  return `<w:abstractNum w:abstractNumId="${id}">${all.join('')}</w:abstractNum>`;
};

/** All bullets are of the first numbering; each numbered list has one of its own, which begins with its first number. */
const numbering = (firstNumbers: readonly number[]): string =>
  wordPart(
    'numbering',
    [
      abstractNumbering(0, BULLETS),
      abstractNumbering(1, NUMBERS),
      '<w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>',
      ...firstNumbers.map(
        (first, list) =>
          `<w:num w:numId="${list + 2}"><w:abstractNumId w:val="1"/>` +
          `<w:lvlOverride w:ilvl="0"><w:startOverride w:val="${first}"/></w:lvlOverride></w:num>`,
      ),
    ].join(''),
  );

/** A4 with margins of 2 cm. */
const SECTION =
  '<w:sectPr><w:pgSz w:w="11906" w:h="16838"/>' +
  '<w:pgMar w:top="1134" w:right="1134" w:bottom="1134" w:left="1134" w:header="708" w:footer="708" w:gutter="0"/></w:sectPr>';

/** Names and contents of the whole package, in their order. */
export const docxParts = (
  body: string,
  firstNumbers: readonly number[],
): [name: string, content: string][] => [
  ['[Content_Types].xml', CONTENT_TYPES],
  ['_rels/.rels', relationships(['officeDocument', 'word/document.xml'])],
  ['word/_rels/document.xml.rels', relationships(['styles', 'styles.xml'], ['numbering', 'numbering.xml'])],
  ['word/styles.xml', DOCX_STYLES_XML],
  ['word/numbering.xml', numbering(firstNumbers)],
  ['word/document.xml', wordPart('document', `<w:body>${body}${SECTION}</w:body>`)],
];
