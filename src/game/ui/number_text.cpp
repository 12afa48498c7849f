/*
 * Turns numbers into short or grouped text, cutting off decimals instead of rounding them.
 */
#include "game/ui/number_text.h"

#include "engine/base/text.h"

#include <cmath>

namespace game::UIExtension {

float Truncate(float value, int decimals)
{
    const float factor = std::pow(10.f, float(decimals));
    return std::trunc(value * factor) / factor;
}

std::string GetString(float value, int decimals)
{
    // 10000 itself is still written out, as are all negative values. With one decimal, 12345
    // becomes 12.345, then 12.3 and a K.
    if (value <= 10000) return engine::NumberText(Truncate(value, decimals));
    if (value < 1e7f) return engine::NumberText(Truncate(value / 1000, decimals)) + "K";
    if (value < 1e10f) return engine::NumberText(Truncate(value / 1e6f, decimals)) + "M";
    return engine::NumberText(Truncate(value / 1e9f, decimals)) + "B";
}

std::string GetString(int value) { return GetString(float(value), 0); }

std::string GetString(int value, const std::string& separator)
{
    std::string text = std::to_string(value);
    const int sign = value < 0;
    // Inserts from the right, so earlier positions stay valid. `sign` prevents a separator after
    // the minus: "-123456" becomes "-123,456".
    for (int at = int(text.size()) - 3; at > sign; at -= 3) text.insert(size_t(at), separator);
    return text;
}

}
