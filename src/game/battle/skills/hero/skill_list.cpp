#include "game/battle/skills/hero/skill_list.h"

#include "game/battle/skills/hero/skills_1001.h"
#include "game/battle/skills/hero/skills_1002.h"
#include "game/battle/skills/hero/skills_1007.h"
#include "game/battle/skills/hero/skills_1009.h"
#include "game/battle/skills/hero/skills_1010.h"
#include "game/battle/skills/hero/skills_1011.h"
#include "game/battle/skills/hero/skills_1018.h"

namespace game {

namespace {

template <class T>
constexpr SkillForm Form{T::Skill, [](SkillNumbers& row) { T().Read(row); }};

constexpr SkillForm All[] = {
    // A line for each hero, so that two who add one do not meet
    Form<LuckyBolt>,      Form<WeatherReport>, Form<TheBigOne>,   Form<ThickCoat>,  // Daric
    Form<CoinToss>,       Form<OpeningHours>,  Form<Thorns>,      Form<LastOrders>, // Jarrow
    Form<CleanBarrel>,    Form<RollCall>,      Form<SoftSpot>,    Form<WrongJulia>, // Julia
    Form<Both>,           Form<OutToLunch>,    Form<WarmedUp>,    Form<Fetch>,      // Jero
    Form<ReadingLight>,   Form<DoctorsOrders>, Form<BrightSide>,  Form<FreshAir>,       Form<Rounds>,
    Form<NightShift>,                                                                                   // Rosalia
    Form<HandleWithCare>, Form<BulkDelivery>,  Form<LunchBreak>,  Form<ReturnToSender>, Form<Overtime>, // Talon
    Form<RoadWorks>,      Form<BehindMe>,      Form<Bookkeeping>, Form<Interest>,                       // Orissa
};

}

std::span<const SkillForm> HeroSkills() { return All; }

}
