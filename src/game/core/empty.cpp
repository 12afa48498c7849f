// Defines one global integer, which starts at zero because it has static storage.
int GameIsEmpty;
