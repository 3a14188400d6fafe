/** Makes the files that go into the app and are not kept in the repository. What is there stays. */
import './emoji';
import { buildClassifier } from './classifier';

buildClassifier();
