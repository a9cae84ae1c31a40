// Answers 1 and reads or changes no state of the program.
int probe() { return 1; }
