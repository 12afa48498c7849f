#include "game/core/features.h"

#include "engine/base/spelled.h"
#include "game/core/names.h"
#include "game/core/setting_manager.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/save_notice.h"
#include "game/ui/redtag/red_tags.h"

// Which features there are. One that is not built yet is not in the lists.
namespace game {

namespace {

template <class... F>
struct List {
    static void Init() { (The<F>().Init(), ...); }
    static void Tick()
    {
        (engine::Guard(engine::TypeName<F>(), [] { The<F>().Tick(); }), ...);
    }
};

// In this order: Vip, Player, Item, NewRole, Relic, Chapter, Recruit, Signin, Mall, BattlePass, DailyMission,
// FunctionUnlock, AdsReward, NewGuide, OffLineReward, MonsterManual, TrialLand, RoleTalent, AdsTicket, ChipSystem,
// Setting, Task, SurviveWay, Permanent.
using Started = List<SaveNotice, VipManager, PlayerManager, ItemManager, NewRoleManager, ChapterManager,
                     FunctionUnlockManager, SettingManager>;

using TickedAlways = List<SaveNotice>; // Task, Mall
using Ticked = List<SettingManager>;   // Signin, DailyMission, OffLineReward, AdsReward, TrialLand, Setting

struct Features {
    bool AreStarted = false;
};

}

void StartFeatures()
{
    Started::Init();
    The<RedTags>().Init();
    The<Features>().AreStarted = true;
}

void TickFeatures(bool isInLobby)
{
    if (!The<Features>().AreStarted) return;
    TickedAlways::Tick();
    if (isInLobby) Ticked::Tick();
}

}
