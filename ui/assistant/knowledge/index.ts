export {
  addKnowledgeDocument,
  type KnowledgeDocument,
  knowledgeCharacterTotal,
  LONGEST_TITLE,
  listKnowledgeDocuments,
  MAX_KNOWLEDGE_TOTAL_CHARS,
  removeKnowledgeDocument,
} from './documents';
export { addKnowledgeFile, KNOWLEDGE_FILE_TYPES, readKnowledgeFile } from './read-file';
export { knowledgeTools } from './tools';
