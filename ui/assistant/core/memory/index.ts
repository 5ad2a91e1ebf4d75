export { extractMemory, type MemoryChange } from './extract';
export {
  type AssistantFact,
  listMemoryFactsNewestFirst,
  loadMemoryFacts,
  saveMemoryFacts,
} from './facts';
export { buildMemoryBlock, recallMemoryFacts } from './recall';
export { importServerMemory, sendMemoryChanges, syncMemoryChanges } from './sync';
