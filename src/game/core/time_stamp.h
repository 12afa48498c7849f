#pragma once
#include "game/core/engine_names.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct TimeSourceInfo { // the content of the file content/config/web.json
    bool IsUseWebTime = false;
    std::vector<std::string> Urls; // each server must send a Date header; the first plausible answer is used
    void Fields(Archive& a) { a("IsUseWebTime", IsUseWebTime)("Urls", Urls); }
};

// Gets the current time from web servers, so that a wrong clock on the device does not shift the daily refresh.
class TimeStampComponent {
public:
    // Calls `callBack` once: after the first plausible answer, when all servers have failed, or after 5 seconds.
    void GetServerTime(std::function<void()> callBack);
    static DateTime GMT2Local(std::string_view text); // reads a Date header; throws if it is invalid

    // The following functions use the device's clock, whatever the web servers say. Timestamps are seconds since
    // 1970. Dates are in UTC unless the function's name says otherwise.
    static int64_t GetNowTimeStampSeconds();
    static DateTime GetNowDateTimeOffset(); // current time without fractions of a second
    static DateTime TimeStampConvertUtcDateTimeOffset(int64_t seconds);
    static int64_t DateTimeOffsetConvertTimeStamp(DateTime date);
    static DateTime UtcTimeOffsetConvertLocalZoneTimeOffset(DateTime utc) { return utc.ToLocal(); }
    // Returns midnight, in local time, of the current UTC date plus `days`.
    static int64_t GetTimeStampFromToday(int days);

    void InitAssetData(); // reads content/config/web.json, unless the run has a fixed date
    TimeSourceInfo m_Sources;

private:
    bool SetClock(const std::string& date); // sets the game's clock; false: the date is invalid or not plausible
    void CallBack();

    bool m_IsCanUpdateTime = true;
    size_t m_FailedServers = 0; // number of servers without a plausible answer
    DateTime m_Unconfirmed;     // implausible date from one server; applied as soon as another server confirms it
    std::function<void()> m_CallBack;
    Scope m_Scope;
};

}
