#pragma once
namespace game {

struct NewDayEvent {}; // the daily refresh has passed, and all features have begun the new day

}
