// Defines one global integer, which the language sets to zero.
int PackIsEmpty;
