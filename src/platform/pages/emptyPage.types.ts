/** A page of this origin that shows and loads nothing: it runs a script where the origin keeps its data. */
export interface EmptyPageProps {
  origin: string;
  script: string;
  onDone(): void;
}
