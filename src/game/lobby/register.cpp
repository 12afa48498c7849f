/*
 * Makes the lobby's component and form classes known to the engine. Both functions only fill the
 * registry that the caller passes in and keep nothing themselves.
 */
#include "game/lobby/register.h"

#include "engine/app/forms.h"
#include "engine/base/registry.h"
#include "game/lobby/ads_box.h"
#include "game/lobby/ads_form.h"
#include "game/lobby/ads_ticket_form.h"
#include "game/lobby/chapter_title.h"
#include "game/lobby/lobby_forms.h"
#include "game/lobby/menu_form.h"
#include "game/lobby/menu_ready_battle_form.h"
#include "game/lobby/new_guide_form.h"
#include "game/lobby/prop_collect_anim_form.h"
#include "game/lobby/setting_form.h"

namespace game {

void RegisterLobbyComponents(engine::Registry<engine::Component>& components)
{
    components.Add<AdsBox, SceneChapterUpdate, StageArrowTitle>();
}

void RegisterLobbyForms(engine::Forms& forms)
{
    // A new form of the lobby belongs in this list. SettingGswitchLanguageForm, for example, opens
    // SettingTipsForm through engine::Forms.
    forms.Add<AdsForm, AdsTicketForm, ChapterSelectForm, CloudAnimForm, EmptyMaskForm, IpadMaskForm, MaskForm,
              MenuForm, MenuReadyBattleForm, NewGuideForm, PropCollectAnimForm, SettingForm, SettingGiftExchangeForm,
              SettingGswitchLanguageForm, SettingTipsForm>();
}

}
