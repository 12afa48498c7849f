#pragma once
#include "engine/base/type_names.h"

namespace game {

enum class GoodsKind { // kinds of offers in the table RechargeLib; saves use the numbers
    Diamonds = 1,
    FirstCharge,
    Video, // rewards for a single advert
    HeroShop,
    BlackMarket,
    TrialShop,
    OnLine,  // rewards for playing time
    AdVideo, // Daric's pack, for watching a number of adverts
    Recommended,
    AdFree,
    NewDay, // not an offer, but the message that the exchange shops have new goods
    Chest,
    Vip,
    StarPass,
    GrowthFund,
    BreakthroughPass,
    SkillPass
};
constexpr auto EnumNames(GoodsKind) { return engine::NamesUpTo<GoodsKind::SkillPass>(); }

}
