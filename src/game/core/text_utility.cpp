/*
 * Builds the strings that forms show: tagged colours, icon sprites, padded numbers, clock times
 * and remaining times. Most functions are independent and keep no state. The clock formats pad
 * their parts through GetFormatNumberString, while the GetRefreshTimeing functions fill translated
 * texts, so their wording and unit names come from the text keys.
 */
#include "game/core/text_utility.h"

#include "engine/app/texts.h"

namespace game::TextUtility {

using engine::Text;

// Replaces every angle bracket, also one that belongs to no tag: "a < b" becomes "a [ b".
std::string ConversionUBB(const std::string& richText)
{
    return engine::Replace(engine::Replace(richText, "<", "["), ">", "]");
}
std::string FGUIChangeTextColor(const std::string& color, const std::string& content)
{
    return Format("[color={0}]{1}[/color]", color, content);
}
std::string FGUIChangeTextColor(const std::string& color, int size, const std::string& content)
{
    return Format("[color={0}][size={1}]{2}[/size][/color]", color, size, content);
}

std::string ChangeTextColor(const std::string& color, const std::string& content)
{
    return Format("<color={0}>{1}</color>", color, content);
}
std::string GetColorString(const std::string& content, const std::string& color)
{
    return ChangeTextColor(color, content);
}
std::string GetSpriteIconString(const std::string& text)
{
    std::string sprites;
    // `from` trails `at` by one character. Utf8Next moves `at` past a whole character, so a letter
    // of several bytes gives one icon instead of one per byte.
    for (size_t at = 0, from = 0; at < text.size(); from = at) {
        engine::Utf8Next(text, at);
        sprites += Format("<sprite name=\"icon_sz_{0}\">", text.substr(from, at - from));
    }
    return sprites;
}
Vec3 String2Vector3(const std::string& text)
{
    // "(1, 2.5, 3)" splits into "(1", " 2.5" and " 3)". The brackets then become spaces, which
    // Trim removes together with the others. Pieces after the third are ignored.
    const auto pieces = engine::Split(text, ',');
    if (pieces.size() < 3) engine::Fail("\"{0}\" is not a position: expected three numbers", text);
    const auto number = [&](size_t i) {
        return ToFloat(engine::Trim(engine::Replace(engine::Replace(std::string(pieces[i]), "(", " "), ")", " ")));
    };
    return {number(0), number(1), number(2)};
}

std::string GetFormatNumberString(int number)
{
    // Negative numbers are not padded: 7 gives "07", -7 gives "-7".
    return (number >= 0 && number <= 9 ? "0" : "") + std::to_string(number);
}

std::string GetTimeString(TimeSpan span, int type)
{
    const std::string seconds = GetFormatNumberString(span.SecondOfMinute());
    // One day, 2 hours and 5 minutes count as 26 hours: "26:05:00", or "1565:00" when hours are
    // shown as minutes.
    const int hours = span.Day() * 24 + span.Hour();
    if (type != SpanFormat::HoursMinutesSeconds)
        return Format("{0}:{1}", GetFormatNumberString(hours * 60 + span.Minute()), seconds);
    return Format("{0}:{1}:{2}", GetFormatNumberString(hours), GetFormatNumberString(span.Minute()), seconds);
}

std::string GetTimeString(int seconds, int type)
{
    const std::string rest = GetFormatNumberString(seconds % 60);
    using namespace SecondsFormat;
    if (type == MinutesSeconds) return Format("{0}:{1}", GetFormatNumberString(seconds / 60), rest);
    // Exactly 86400 seconds is not more than a day and falls through to "24:00:00". With 90000
    // seconds, the result has 1 day and 90000 / 3600 % 24 = 1 hour.
    if (type == DaysHours && seconds > 86400)
        return std::to_string(seconds / 86400) + Text("InPurchasing.Day") + std::to_string(seconds / 3600 % 24) +
               Text("InPurchasing.Hours");
    if (type != HoursMinutesSeconds && type != DaysHours) return "";
    return Format("{0}:{1}:{2}", GetFormatNumberString(seconds / 3600), GetFormatNumberString(seconds / 60 % 60),
                  rest);
}

std::string GetRefreshTimeing(TimeSpan span)
{
    if (span < TimeSpan()) return "";
    // The largest unit picks the pair, and the second unit is shown even if it is 0: one day and 5
    // minutes gives 1 day and 0 hours.
    if (span.Day() >= 1)
        return Text("text_Dailycopy_sky", span.Day()) + " " + Text("text_Dailycopy_refresh", span.Hour());
    if (span.Hour() >= 1)
        return Text("text_Dailycopy_refresh", span.Hour()) + " " + Text("text_Dailycopy_refresh_m", span.Minute());
    const std::string seconds = Text("text_Dailycopy_refresh_s", span.SecondOfMinute());
    if (span.Minute() >= 1) return Text("text_Dailycopy_refresh_m", span.Minute()) + " " + seconds;
    return seconds;
}

std::string GetRefreshTimeing2(TimeSpan span)
{
    if (span < TimeSpan()) return "";
    if (span.Day() >= 1) return Text("text_shop_1_refresh_d", span.Day());
    if (span.Hour() >= 1) return Text("text_shop_1_refresh_h", span.Hour());
    if (span.Minute() >= 1) return Text("text_shop_1_refresh_m", span.Minute());
    return Text("text_shop_1_refresh_s", span.SecondOfMinute());
}

// Unlike GetRefreshTimeing, this skips units that are 0, so the two units need not be neighbours:
// one day and 5 minutes gives days and minutes.
std::string GetRefreshTimeing3(TimeSpan span)
{
    std::string text;
    // Set once a unit has been written. The next unit that is not 0 then completes the pair and
    // ends the function.
    bool hasUnit = false;
    if (span.Day() >= 1) {
        text = Text("text_Dailycopy_sky", span.Day());
        hasUnit = true;
    }
    if (span.Hour() > 0) {
        text += " " + Text("text_Dailycopy_refresh", span.Hour());
        if (hasUnit) return text;
        hasUnit = true;
    }
    if (span.Minute() > 0) {
        text += " " + Text("text_Dailycopy_refresh_m", span.Minute());
        if (hasUnit) return text;
    }
    // Reached with at most one unit written, so seconds can still be added as the second one. A
    // duration of zero gives "".
    if (span.SecondOfMinute() < 1) return text;
    return text + " " + Text("text_Dailycopy_refresh_s", span.SecondOfMinute());
}

}
