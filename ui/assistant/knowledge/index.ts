export {
  addKnowledgeDocument,
  type KnowledgeDocument,
  knowledgeCharacterTotal,
  listKnowledgeDocuments,
  MAX_KNOWLEDGE_TOTAL_CHARS,
  removeKnowledgeDocument,
} from './documents';
export { addKnowledgeFile, KNOWLEDGE_FILE_TYPES, readKnowledgeFile } from './read-file';
export { knowledgeTools } from './tools';
