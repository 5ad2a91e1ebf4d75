export { extractMemory, type MemoryChange } from './extract';
export {
  type AssistantFact,
  type FactScope,
  listMemoryFactsNewestFirst,
  loadMemoryFacts,
  MEMORY_CATEGORY_TITLES,
  saveMemoryFacts,
} from './facts';
export { buildMemoryBlock, formatMemoryFacts, recallMemoryFacts } from './recall';
export { importServerMemory, sendMemoryChanges, syncMemoryChanges } from './sync';
