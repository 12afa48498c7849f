#pragma once
#include "game/core/engine_names.h"

#include <string>

// Formats numbers, times and coloured texts, so that they look the same in all forms.
namespace game::TextUtility {

std::string ConversionUBB(const std::string& richText); // replaces tags such as <b> by [b]
std::string FGUIChangeTextColor(const std::string& color, const std::string& content);
std::string FGUIChangeTextColor(const std::string& color, int size, const std::string& content);

// ChangeTextColor and GetColorString write the colour in angle brackets: <color=…>.
std::string ChangeTextColor(const std::string& color, const std::string& content);
std::string GetColorString(const std::string& content, const std::string& color);
std::string GetSpriteIconString(const std::string& text); // replaces each letter by an icon, for example "icon_sz_7"
Vec3 String2Vector3(const std::string& text);             // reads "(1, 2.5, 3)"; throws if it is invalid

std::string GetFormatNumberString(int number); // writes the number with at least two digits: 07
namespace SpanFormat {
// Formats for a duration. Days are shown as hours; MinutesSeconds also shows hours as minutes.
enum : int { HoursMinutesSeconds = 1, MinutesSeconds };
}
std::string GetTimeString(TimeSpan span, int type); // type: a value of SpanFormat
namespace SecondsFormat {
// Formats for a duration. DaysHours is only used for more than one day, otherwise HoursMinutesSeconds.
enum : int { MinutesSeconds = 1, HoursMinutesSeconds, DaysHours };
}
std::string GetTimeString(int seconds, int type); // type: a SecondsFormat; other values return ""

std::string GetRefreshTimeing(TimeSpan span);  // shows the two largest units of the duration; "" if it is negative
std::string GetRefreshTimeing2(TimeSpan span); // shows only the largest unit of the duration
std::string GetRefreshTimeing3(TimeSpan span); // shows the first two units of the duration that are not 0

}
