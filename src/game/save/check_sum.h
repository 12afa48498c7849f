#pragma once
#include <string>

// A check sum for a JSON text, added as its last member, so that a single wrong bit is detected. Older releases
// ignore this member: no record has a field with this key, no item has the id 0 (as which the item list reads the
// key), and no archived module has this name. A text without a check sum is valid.
namespace game {

enum class CheckSumKind { Module, Bag, Archive };
std::string AddCheckSum(std::string text, CheckSumKind kind);
// Returns the text without its check sum. Throws if the sum is wrong.
std::string RemoveCheckSum(const std::string& text);
bool HasValidCheckSum(const std::string& text); // false: no check sum, or a wrong one

}
