#pragma once
#include <string>

// A sum over a module's text, which stands in it as one more key: a single damaged bit, and the good copy serves.
// Whoever does not know the key reads on: no record has it, and in the bag it is the count of an item that there
// never is. A text without it counts as good.
namespace game {

std::string AddCheckSum(std::string text, bool isBag);
std::string TakeCheckSum(const std::string& text); // the text without it; an error: it does not belong to that text

}
