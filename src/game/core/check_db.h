#pragma once
#include <map>
#include <string>
#include <string_view>

namespace game {

enum class DBCheckDataEnum { CHECKROLESKILL = 1 }; // corrections that saved data may need after an update

// Notices that the game was updated since the last run, and keeps that in mind until every correction is done.
class CheckDBComponent {
public:
    void SettingVersion();
    void CheckDataComplete(DBCheckDataEnum checkType, const std::string& msg);

    // Part by part: any smaller part of the stored one makes the current one new. An unreadable one counts as older.
    static bool IsNewVersion(std::string_view stored, std::string_view current);

private:
    std::map<DBCheckDataEnum, bool> CheckStateDic{{DBCheckDataEnum::CHECKROLESKILL, false}};
};

}
