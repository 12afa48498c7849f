#pragma once
namespace game {

// Sent after the daily refresh, when all features have started the new day.
struct NewDayEvent {};

}
