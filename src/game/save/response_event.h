#pragma once
#include <string>

namespace game {

enum class DBResponseResultEnum { SUCCESS, FAILURE };

// Base of the events that a feature fires after it has changed and saved its data, or refused to.
struct DBResponseEvent {
    DBResponseResultEnum ResponseResult = DBResponseResultEnum::SUCCESS;
    std::string Message; // result or reason as a text, for the player or the log
    int Code = 0;
};

}
