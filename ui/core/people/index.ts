export {
  type CompanyEmployee,
  getCompanyEmployees,
  type PersonOption,
  useCompanyEmployees,
} from './employees';
export { PeoplePicker } from './PeoplePicker';
export { PersonName } from './PersonName';
