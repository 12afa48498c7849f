/*
 * Keeps the game's features in compile-time lists and runs each list as a whole: one list is
 * initialised at the start, two are updated once per second, and another yields the pointers for
 * the archive. StartFeatures must have finished before a tick has any effect. The shared Features
 * record holds that flag and the time of the next daily refresh.
 */
#include "game/run/features.h"

#include "engine/base/calendar.h"
#include "engine/base/type_names.h"
#include "game/core/date_time.h"
#include "game/core/engine_names.h"
#include "game/core/new_day.h"
#include "game/core/red_tags.h"
#include "game/core/setting_manager.h"
#include "game/lobby/ads_reward_manager.h"
#include "game/lobby/ads_ticket_manager.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/new_guide_manager.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/role_talent_manager.h"
#include "game/meta/activities/signin_manager.h"
#include "game/meta/activities/survive_way_manager.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/chip_system_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/monster_manual_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/mall/battle_pass_manager.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/meta/recruit/recruit_manager.h"
#include "game/meta/relics/relic_manager.h"
#include "game/save/save_notice.h"
#include "game/sdk/sdk_component.h"

// Creates all features and updates them.
namespace game {

namespace {

// The comma folds run from left to right, so the order of the type arguments is the order of the
// calls. Each Tick gets its own TryCall under the feature's type name. Init has no such wrapper:
// an exception from one Init skips all features after it.
template <class... F>
struct List {
    static void Init() { (The<F>().Init(), ...); }
    static void Tick()
    {
        (engine::TryCall(engine::TypeName<F>(), [] { The<F>().Tick(); }), ...);
    }
};

// All features, created in this order, because the Init of a feature may use the features before it in this list.
using CreatedFeatures =
    List<SaveNotice, VipManager, PlayerManager, ItemManager, NewRoleManager, RelicManager, ChapterManager,
         RecruitManager, SigninManager, MallManager, BattlePassManager, DailyMissionManager, FunctionUnlockManager,
         AdsRewardManager, NewGuideManager, OffLineRewardManager, MonsterManualManager, TrialLandManager,
         RoleTalentManager, AdsTicketManager, ChipSystemManager, SettingManager, TaskManager, SurviveWayManager,
         PermanentManager>;

using AlwaysUpdatedFeatures = List<SaveNotice, TaskManager, MallManager>; // updated every second, also in battle
// Features that are updated every second, but only in the lobby.
using LobbyFeatures = List<SigninManager, DailyMissionManager, OffLineRewardManager, AdsRewardManager,
                           TrialLandManager, SettingManager>;

// Compiles only for classes that convert to SavedBase. The pointers refer to the shared feature
// objects, so the caller must not delete them.
template <class... F>
std::vector<SavedBase*> FeatureList()
{
    return {&The<F>()...};
}

// NextDay has a meaning only once AreStarted is true.
struct Features {
    bool AreStarted = false;
    engine::DateTime NextDay;
};

}

void StartFeatures()
{
    CreatedFeatures::Init();
    The<RedTags>().Init();
    // Set last, so that a tick that comes during the steps above still finds AreStarted false and
    // leaves half-prepared features alone.
    The<Features>() = {true, The<engine::Calendar>().NextRefresh()};
}

void TickFeatures(bool isInLobby)
{
    if (!The<Features>().AreStarted) return;
    AlwaysUpdatedFeatures::Tick();
    if (!isInLobby) return;
    LobbyFeatures::Tick();
    The<SDKComponent>().CheckRecover(); // delivers paid orders that the store reports in the lobby
    // Without a new day the tick ends here. Otherwise the event goes first, so that what its
    // handlers change within Fire is already in place when the red tags are refreshed.
    if (!StartNewDay(The<Features>().NextDay)) return;
    Fire(NewDayEvent{});
    The<RedTags>().RefreshRedTag();
}

// Returns the saved features in the order in which the archive contains them.
std::vector<SavedBase*> ArchivedFeatures()
{
    return FeatureList<NewRoleManager, ChapterManager, RecruitManager, PlayerManager, TaskManager, SigninManager,
                       BattlePassManager, DailyMissionManager, PermanentManager, MonsterManualManager, MallManager,
                       NewGuideManager, AdsRewardManager, OffLineRewardManager, SurviveWayManager, TrialLandManager,
                       VipManager, ChipSystemManager, RelicManager, ItemManager>();
}

}
