#pragma once
#include <string>

namespace game {

enum class DBResponseResultEnum { SUCCESS, FAILURE };

// Base of the events that a feature fires when it has changed and saved its records, or refused to.
struct DBResponseEvent {
    DBResponseResultEnum ResponseResult = DBResponseResultEnum::SUCCESS;
    std::string Message; // for the player or the log
    int Code = 0;
};

}
