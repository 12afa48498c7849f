#pragma once

// New players go their way, and again and again the program dies at a random moment. True: each next start came up
// without a complaint, and nobody lacked anything that he had or had paid for.
bool Kills(int times);
