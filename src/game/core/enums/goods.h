#pragma once
#include "engine/base/spelled.h"

namespace game {

enum class GoodsKind { // what RechargeLib has for sale; the numbers stand in saves
    Diamonds = 1,
    FirstCharge,
    Video,
    HeroShop,
    BlackMarket,
    TrialShop,
    OnLine, // for time that is played
    AdVideo,
    Recommended,
    AdFree,
    NewDay, // no goods: the exchange shops have new ones
    Chest,
    Vip,
    StarPass,
    GrowthFund,
    BreakthroughPass,
    SkillPass
};
constexpr auto EnumNames(GoodsKind) { return engine::NamesUpTo<GoodsKind::SkillPass>(); }

}
