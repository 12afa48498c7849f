#pragma once
#include "game/core/engine_names.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct TimeSourceInfo { // content/config/web.json
    bool IsUseWebTime = false;
    std::vector<std::string> Urls; // each must send a Date header; the first answer counts
    void Fields(Archive& a) { a("IsUseWebTime", IsUseWebTime)("Urls", Urls); }
};

// Asks the web what time it is, so that a wrong clock on the device does not shift the game's days.
class TimeStampComponent {
public:
    void GetServerTime(std::function<void()> callBack); // once, after the first good answer, the last refusal or 5 s
    static DateTime GMT2Local(std::string_view text);   // of a Date header; an error when it is none

    // The device's own clock, whatever the web says, and dates as seconds since 1970. UTC unless they say otherwise.
    static int64_t GetNowTimeStampSeconds();
    static DateTime GetNowDateTimeOffset(); // whole seconds
    static DateTime TimeStampConvertUtcDateTimeOffset(int64_t seconds);
    static int64_t DateTimeOffsetConvertTimeStamp(DateTime date);
    static DateTime UtcTimeOffsetConvertLocalZoneTimeOffset(DateTime utc) { return utc.ToLocal(); }
    static int64_t GetTimeStampFromToday(int days); // local midnight of the UTC date, so many days later

    void InitAssetData(); // the configuration; a run that was given its date keeps that
    TimeSourceInfo m_Sources;

private:
    bool Take(const std::string& date); // false: nothing to go by
    void CallBack();

    bool m_IsCanUpdateTime = true;
    size_t m_Refused = 0; // addresses without an answer that counts
    DateTime m_Doubted;   // of a server that stands alone against the machine
    std::function<void()> m_CallBack;
    Scope m_Scope;
};

}
