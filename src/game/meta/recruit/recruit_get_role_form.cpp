/*
 * Presents drawn rewards on two pages, a box to open and a series of heroes. Neither page knows
 * what comes next: the caller passes a callback, which runs when the page is done. The box page
 * loads its model asynchronously, puts it into a scene of its own and waits for the cutscene to
 * report that the box is open. The hero page moves on with each tap until the list is used up or
 * skipped.
 */
#include "game/meta/recruit/recruit_get_role_form.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/heroes.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/pictures.h"
#include "game/scene/recruit_box.h"

#include <algorithm>

namespace game {

constexpr MusicId BoxWaitsMusic = 6001;
constexpr UISoundId NewHeroSound = 60400;
constexpr UISoundId SkipSound = 60401;

void RevealHeroes(const std::vector<VOUIItemInfo>& rewards, std::function<void()> then)
{
    RecruitGetRoleFormData data;
    for (const VOUIItemInfo& reward : rewards) {
        if (reward.Type != UIItemTypeEnum::Role) continue;
        data.VORoleInfos.emplace_back(reward.ID);
        // Passes on the mark of the reward instead of working it out again. A hero drawn twice in
        // one batch is thus announced as new only once.
        data.VORoleInfos.back().SetNew(reward.IsNew);
    }
    if (data.VORoleInfos.empty()) return then();
    data.CallBack = std::move(then);
    The<engine::Forms>().Open(UIFormId::RecruitGetRoleForm, std::move(data));
}

// ---- New heroes

void RecruitGetRoleForm::Bind()
{
    BindClick("BlockTouch", [this] {
        At("BlockTouch").IgnoreDoubleTap(); // each tap shows the next hero
        // m_Index is already one past the hero on screen. With three heroes, opening shows the
        // first, two taps show the others, and the third tap closes the page.
        if (m_Index < m_Data.VORoleInfos.size())
            ShowRole();
        else
            CloseOnce();
    });
    // Skips the remaining heroes, but still runs the callback, so the pages that follow are not
    // lost.
    BindClick("btnSkip", SkipSound, [this] { CloseOnce(); });
}

void RecruitGetRoleForm::OnOpened()
{
    m_Data = Need<RecruitGetRoleFormData>();
    // ShowRole reads an element straight away, so an empty list has to be stopped here.
    // RevealHeroes never opens the page with one.
    if (m_Data.VORoleInfos.empty()) engine::Fail("RecruitGetRoleForm: no hero to show");
    m_Index = 0;
    m_IsClose = false;
    PlayUISound(NewHeroSound);
    ShowRole();
}

void RecruitGetRoleForm::ShowRole()
{
    const VONewRoleInfo& role = m_Data.VORoleInfos.at(m_Index++);
    for (const char* path : {"effect0", "effect1"}) At(path).PlayEffect();
    Root().Play("come");
    At("role").SetPicture(role.RoleVertan);
    // The page number is inverted: 0 for a new hero, 1 for one the player already owned.
    Root().SetPage("isNew", !role.IsNewGain);
    At("roleName.name2").SetText(role.RoleName);
    At("roleName.locationImg").SetPicture(Pictures::Profession(role.RoleProfession));
    At("roleName.location").SetText(role.LocationCareer);
    At("roleName.star").SetPage(role.RoleStar);
    const VOItemInfo replacement = RewardUtility::FragmentsFor(role.RoleId);
    At("known").SetText(engine::Text("text_recruit_known", replacement.Name, replacement.Num));
}

// A tap and the skip button can both arrive while the page is closing; the flag lets only the
// first one run the callback. The callback is copied and called after Close, so it doesn't depend
// on the form's data, and the next page opens after this one was told to close.
void RecruitGetRoleForm::CloseOnce()
{
    if (std::exchange(m_IsClose, true)) return;
    const auto callback = m_Data.CallBack;
    Close();
    if (callback) callback();
}

// One new and one known hero, to show both states. The empty callback is allowed, as CloseOnce
// tests it.
std::any RecruitGetRoleForm::Sample()
{
    VONewRoleInfo julia(HeroId::Julia), daric(HeroId::Daric);
    julia.SetNew(true);
    return RecruitGetRoleFormData{{julia, daric}, {}};
}

// ---- Box

void OpenBoxForm::Bind()
{
    // Handles clicks without a pointer position, such as those from keys.
    BindClick("bg", [this] {
        // There is no cutscene until the model has loaded, and an open box needs no further touch.
        if (m_Cutscene && !m_Cutscene->IsOpen()) m_Cutscene->Touch();
    });
}

void OpenBoxForm::OnOpened()
{
    Clear(); // removes the reward box of the previous opening, if this form was still open
    Root().SetPage("state", 0);
    Root().Play("come");
    PlayMusic(BoxWaitsMusic);
    m_View = std::make_unique<engine::ModelView>(720, 1280);
    m_View->SetBackground({0.08f, 0.1f, 0.15f, 1}); // glow effects are invisible on a transparent background
    At("film").SetPicture(m_View->Picture());
    const auto object =
        The<engine::Assets>().Load<engine::Template>("Assets/GameMain/Prefabs/Arts/3DUI/3DUI_Recruit.object");
    m_Scope.When(object, [this](const engine::Asset<engine::Template>& loaded) {
        // The page was closed while the model was loading: Clear has removed the view, so there is
        // nowhere to put the box.
        if (!m_View) return;
        if (loaded)
            PutBox(*loaded.Get());
        else
            FinishOpening(); // the model is missing: continue, the rewards are already granted
    });
}

void OpenBoxForm::PutBox(const engine::Template& object)
{
    // Qualities count from 1, the enum from 0. Items of quality 2, 4 and 3 give best = 4 and so
    // QualityEnum(3). Starting at 1 keeps the result valid for an empty box.
    int best = 1;
    for (const VOUIItemInfo& item : Need<OpenBoxFormData>().VOUIItemInfos) best = std::max(best, item.Quality);
    engine::SceneObject& box = The<engine::World>().Make(object, &m_View->Root());
    box.SetLayer(engine::ModelView::Layer(), true);
    box.Need<ClipRecruitQuality>().SetQuality(QualityEnum(best - 1));
    ClipPlayManager& cutscene = box.Need<ClipPlayManager>();
    m_Cutscene = &cutscene;
    cutscene.Open([this, &cutscene] {
        if (m_Cutscene == &cutscene) FinishOpening(); // ignore the cutscene of a box that was replaced since
    });
}

void OpenBoxForm::Update(float, float)
{
    if (m_View) m_View->RequestDrawing();
    Root().SetPage("state", m_Cutscene && m_Cutscene->IsOpen());
}

void OpenBoxForm::FinishOpening()
{
    constexpr float FadeTime = 0.3f; // seconds in which the next page fades in, with the open box behind it
    // Only schedules the closing. The callback below runs at once, so the next page opens while
    // the box is still there.
    After(FadeTime, [this] { Close(); });
    if (const auto callback = Need<OpenBoxFormData>().CallBack) callback();
}

// Takes the picture off the page before the view that supplies it is destroyed. Can be called with
// nothing loaded, as on the first opening.
void OpenBoxForm::Clear()
{
    At("film").SetPicture(std::shared_ptr<const engine::Texture>());
    m_Cutscene = nullptr;
    m_View = nullptr;
}

void OpenBoxForm::OnClosed()
{
    Clear();
    PlayMusic(LobbyMusic);
}

std::any OpenBoxForm::Sample()
{
    return OpenBoxFormData{{}, {RewardUtility::VOItemInfoToVOUIItemInfo({ItemIdEnum::Diamond, 60})}};
}
}
