#pragma once
#include <string>

namespace engine {
class Widget;
struct Vec2;
}

// Numbers as the interface writes them, and where its things lie for one another.
namespace game::UIExtension {

float Truncate(float value, int decimals);        // toward zero
std::string GetString(float value, int decimals); // beyond 10000 in K, M and B
std::string GetString(int value);
std::string GetString(int value, const std::string& separator);             // in full, between groups of three digits
inline const std::string& ToAlign(const std::string& text) { return text; } // texts align themselves

engine::Vec2 GuidePointChange(const engine::Widget& target,
                              const engine::Widget& window); // its middle, in the window

}
