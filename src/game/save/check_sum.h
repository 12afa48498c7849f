#pragma once
#include <string>

// A sum over a JSON text, added to it as its last member, so that a single damaged bit is noticed. Older releases
// ignore that member: no record has this key, the bag has no item 0, and the archive no such module. A text without a
// sum is valid.
namespace game {

enum class SummedText { Module, Bag, Archive };
std::string AddCheckSum(std::string text, SummedText kind);
std::string TakeCheckSum(const std::string& text); // returns the text without its sum; throws if the sum is wrong

}
