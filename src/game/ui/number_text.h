#pragma once
#include <string>

// Formats numbers for the interface.
namespace game::UIExtension {

float Truncate(float value, int decimals);        // cuts off further decimals, which rounds towards zero
std::string GetString(float value, int decimals); // shortens numbers above 10000 with K, M or B
std::string GetString(int value);
// Writes all digits, with `separator` between groups of three.
std::string GetString(int value, const std::string& separator);
inline const std::string& ToAlign(const std::string& text) { return text; } // no change: widgets align their texts

}
