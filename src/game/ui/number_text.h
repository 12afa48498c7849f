#pragma once
#include <string>

// Numbers as the interface writes them.
namespace game::UIExtension {

float Truncate(float value, int decimals);        // toward zero
std::string GetString(float value, int decimals); // beyond 10000 in K, M and B
std::string GetString(int value);
std::string GetString(int value, const std::string& separator);             // in full, between groups of three digits
inline const std::string& ToAlign(const std::string& text) { return text; } // texts align themselves

}
