/*
 * Builds a constant table that pairs each listed skill's number with a function that reads its
 * values from a row. Form makes one entry from a values struct, and HeroSkills hands out the
 * table, so callers can go through the skills without knowing their types.
 */
#include "game/battle/skills/hero/skill_list.h"

#include "game/battle/skills/hero/skills_1001.h"
#include "game/battle/skills/hero/skills_1002.h"
#include "game/battle/skills/hero/skills_1004.h"
#include "game/battle/skills/hero/skills_1005.h"
#include "game/battle/skills/hero/skills_1006.h"
#include "game/battle/skills/hero/skills_1007.h"
#include "game/battle/skills/hero/skills_1008.h"
#include "game/battle/skills/hero/skills_1009.h"
#include "game/battle/skills/hero/skills_1010.h"
#include "game/battle/skills/hero/skills_1011.h"
#include "game/battle/skills/hero/skills_1017.h"
#include "game/battle/skills/hero/skills_1018.h"
#include "game/battle/skills/hero/skills_1019.h"

namespace game {

namespace {

// T needs a constant Skill, a default constructor and Read. The lambda captures nothing, which
// lets it become a plain function pointer. It reads into a temporary that is dropped at once, so a
// caller sees only what Read does with the row. Form<LuckyBolt>, for example, holds 10011.
template <class T>
constexpr SkillForm Form{T::Skill, [](SkillNumbers& row) { T().Read(row); }};

// clang-format off
constexpr SkillForm All[] = { // a line for each hero
    Form<LuckyBolt>, Form<WeatherReport>, Form<TheBigOne>, Form<ThickCoat>,
    Form<CoinToss>, Form<OpeningHours>, Form<Thorns>, Form<LastOrders>,
    Form<ThreeScoops>, Form<Hail>, Form<SecondWinter>, Form<Igloo>, Form<WetFloor>,
    Form<UpYouGo>, Form<PersonalSpace>, Form<Rising>, Form<MovingService>,
    Form<SlowHands>, Form<Intermission>, Form<TimeFlies>, Form<AheadOfSchedule>,
    Form<CleanBarrel>, Form<RollCall>, Form<SoftSpot>, Form<WrongJulia>,
    Form<NeighbourhoodWatch>, Form<Potluck>, Form<LoadBearing>, Form<Extension>, Form<ThickWalls>,
    Form<Both>, Form<OutToLunch>, Form<WarmedUp>, Form<Fetch>,
    Form<ReadingLight>, Form<DoctorsOrders>, Form<BrightSide>, Form<FreshAir>, Form<Rounds>, Form<NightShift>,
    Form<HandleWithCare>, Form<BulkDelivery>, Form<LunchBreak>, Form<ReturnToSender>, Form<Overtime>,
    Form<MindYourStep>, Form<ToySoldiers>, Form<SomeAssembly>, Form<Birthday>, Form<Tantrum>,
    Form<RoadWorks>, Form<BehindMe>, Form<Bookkeeping>, Form<Interest>,
    Form<NextStop>, Form<JumpStart>, Form<SpareCharge>, Form<DoubleEspresso>, Form<Insulation>, Form<LowBattery>,
};
// clang-format on

}

// The table has static storage, so the span stays valid while the program runs.
std::span<const SkillForm> HeroSkills() { return All; }

}
