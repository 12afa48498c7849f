#pragma once
#include "game/core/engine_names.h"

#include <string>

// How the game writes numbers and times, so that every countdown reads the same.
namespace game::TextUtility {

std::string ConversionUBB(const std::string& richText); // <b> becomes [b]
std::string FGUIChangeTextColor(const std::string& colour, const std::string& content);
std::string FGUIChangeTextColor(const std::string& colour, int size, const std::string& content);

// The same in angle brackets.
std::string ChangeTextColor(const std::string& colour, const std::string& content);
std::string GetColorString(const std::string& content, const std::string& colour);
std::string GetSpriteIconString(const std::string& text); // each letter as a picture, "icon_sz_7"
Vec3 String2Vector3(const std::string& text);             // "(1, 2.5, 3)"; anything else is an error

std::string GetFormatNumberString(int number); // at least two digits
namespace SpanFormat {
enum : int { HoursMinutesSeconds = 1, MinutesSeconds }; // days are counted as hours, hours as minutes
}
std::string GetTimeString(TimeSpan span, int type); // a SpanFormat
namespace SecondsFormat {
enum : int { MinutesSeconds = 1, HoursMinutesSeconds, DaysHours }; // DaysHours: only beyond one day
}
std::string GetTimeString(int seconds, int type); // a SecondsFormat; "" for others

std::string GetRefreshTimeing(TimeSpan span);  // the two largest units; "" when it has passed
std::string GetRefreshTimeing2(TimeSpan span); // the largest one
std::string GetRefreshTimeing3(TimeSpan span); // up to two that are not zero

}
