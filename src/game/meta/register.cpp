/*
 * Adds the form classes for the activities, heroes, items, mall, relics and recruitment to the
 * engine's form registry in one pass. Most classes go in through grouped calls that take just the
 * types. Two classes are added on their own with a string, and one registers itself through its
 * own static method. The function keeps no state and opens nothing; it does nothing but fill the
 * registry that the caller passes in.
 */
#include "game/meta/register.h"

#include "engine/app/forms.h"
#include "game/meta/activities/daily_mission_details_form.h"
#include "game/meta/activities/daily_mission_form.h"
#include "game/meta/activities/off_line_reward_form.h"
#include "game/meta/activities/signin_form.h"
#include "game/meta/activities/survive_way_form.h"
#include "game/meta/activities/task_from.h"
#include "game/meta/activities/task_popups.h"
#include "game/meta/activities/trial_land_choice_forms.h"
#include "game/meta/activities/trial_land_form.h"
#include "game/meta/activities/trial_land_pause_form.h"
#include "game/meta/heroes/growth_popups.h"
#include "game/meta/heroes/role_equip_cultivate_form.h"
#include "game/meta/heroes/role_form.h"
#include "game/meta/items/backpack_form.h"
#include "game/meta/items/common_get_reward_form.h"
#include "game/meta/items/monster_manual_form.h"
#include "game/meta/items/player_level_form.h"
#include "game/meta/items/player_upgrade_tips_form.h"
#include "game/meta/items/prop_info_form.h"
#include "game/meta/mall/mall_form.h"
#include "game/meta/mall/mall_open_box_gift_form.h"
#include "game/meta/mall/pack_forms.h"
#include "game/meta/mall/pass_forms.h"
#include "game/meta/mall/role_gift_form.h"
#include "game/meta/mall/vip_form.h"
#include "game/meta/recruit/recruit_form.h"
#include "game/meta/recruit/recruit_get_role_form.h"
#include "game/meta/relics/relic_form.h"
#include "game/meta/relics/relic_pokedex_form.h"
#include "game/meta/relics/relic_popups.h"
#include "game/meta/relics/relic_wear_form.h"

namespace game {

// The registry stays with the caller and is changed in place. Including a form's header above is
// not enough: a new form of these features also has to be named in one of the calls below.
void RegisterMetaForms(engine::Forms& forms)
{
    forms.Add<DailyMissionDetailsForm, DailyMissionForm, OffLineRewardForm, SigninForm, SurviveWayForm,
              TaskBoxTipForm, TaskCompleteTipForm, TaskFrom, TaskLevelDetailsFrom, TrialLandBuffSelectForm,
              TrialLandForm, TrialLandMonsterSelectForm, TrialLandPauseForm>();
    forms.Add<BackpackForm, CommonGetRewardForm, MonsterManualForm, PlayerLevelForm, PlayerLevelTipsForm,
              PlayerUpgradeTipsForm, PropInfoForm, RoleEquipCultivateForm, RoleForm>();
    forms.Add<RoleLevelUpTipsForm, RoleLevelUpSuccessTipsForm, UpgradeSuccessTipsForm, WeaponStarUpSuccessTipsForm,
              WeaponUpgradeGalleryForm, BreakthroughRewardForm>();
    forms.Add<MallForm, MallOpenBoxGiftForm, RecommendGiftForm, PermanentAdFreeForm, VipForm, VipLevelTipsForm>();
    // This form and the next are added one per call because each comes with a string of its own.
    forms.Add<BattlePassForm>("BattlePass");
    forms.Add<UpFundForm>("UpFund");
    // Hands over the registry, so how this form is added is decided in its class and not here.
    RoleGiftForm::Register(forms);
    forms.Add<RelicForm, RelicBoxLevelPopupForm, RelicGetPopupForm, RelicTalentInfoForm, RelicWearForm,
              RelicPokedexForm>();
    forms.Add<RecruitForm, RecruitGetRoleForm, OpenBoxForm, RecruitProbabilityDetailsForm>();
}

}
