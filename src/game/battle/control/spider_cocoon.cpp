/*
 * Handles heroes trapped in cocoons, from their appearance until they join the team. A cocoon
 * announces itself with an event when shown and with another when its hero is freed; the info
 * manager listens to both and so knows the open rescues without holding the cocoons themselves.
 * The hero inside is only a model, which DoCocoonActivated hides before it requests the real one.
 */
#include "game/battle/control/spider_cocoon.h"

#include "engine/app/texts.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "game/battle/combat/effects.h"
#include "game/battle/population/battle_role_compose_entity.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/role_events.h"
#include "game/core/asset_ids.h"
#include "game/data/config/game_config.h"
#include "game/save/views/role_view.h"

namespace game {

constexpr GameEffectId CocoonTearsEffect = 10302;

using engine::SceneObject;

// ---- Positions of the cocoons

void BattleSpiderCocoonInfoManager::Init(Scope& battle)
{
    // Entries from an earlier battle would otherwise show up as guide points or collide with new
    // cocoons.
    m_SpiderCocoonInfoDict.clear();
    battle.On<BattleSpiderCocoonCreateResponseEventArgs>([this](const auto& event) {
        // Entries are keyed by hero, and emplace reports false for a key that exists, so a
        // duplicate fails instead of silently losing a position.
        if (!m_SpiderCocoonInfoDict.emplace(event.RoleId, event.BornPos).second)
            engine::Fail("hero {0} has two cocoons", event.RoleId);
    });
    battle.On<BattleSpiderCocoonRemoveResponseEventArgs>(
        [this](const auto& event) { m_SpiderCocoonInfoDict.erase(event.RoleId); });
}

GuidePoints BattleSpiderCocoonInfoManager::GetSpiderCocoonPositions() const
{
    GuidePoints points;
    for (const auto& [role, position] : m_SpiderCocoonInfoDict) points.push_back({role, position});
    return points;
}

// ---- Text and ring above a cocoon

void UISpiderCocoon::OnCreate()
{
    ProgressRing::OnCreate();
    m_Info = Object().Find("Info");
}

void UISpiderCocoon::OnStart()
{
    m_Scope.Begin();
    // The looping tween can be stopped at any size, so each start begins again from full scale.
    m_Info->SetLocalScale({1, 1, 1});
    // Shrinks to 0.8 and grows back, half a second each way, without end.
    LocalScaleTo(m_Scope, *m_Info, 0.8f, 0.5f).Ease(engine::Ease::Linear).Loop(engine::Yoyo);
    const std::string key = "text_battle_title_rescue_dialogue_";
    m_Info->FindInChildren<engine::Text3D>()->SetText(
        engine::Text(key + std::to_string(The<engine::VisualRandom>().Int(1, 4))));
}

void UISpiderCocoon::OnFrame(float realElapsed)
{
    ProgressRing::OnFrame(realElapsed);
    // Takes the camera's direction instead of looking at its position, so the text stays parallel
    // to the picture and is not distorted near the edges.
    if (const engine::Camera* camera = engine::Camera::Main()) m_Info->SetForward(camera->Object().Forward());
}

// ---- The cocoon

void SpiderCocoon::OnInit()
{
    TimedVisitTrigger::OnInit();
    m_UiSpiderCocoon = Object().FindInChildren<UISpiderCocoon>(engine::Inactive::Include);
}

void SpiderCocoon::OnShow(engine::EntityData& data)
{
    TimedVisitTrigger::OnShow(data);
    m_Data = &dynamic_cast<SpiderCocoonData&>(data);
    m_UiSpiderCocoon->ShowInfo(true);
    Fire(BattleSpiderCocoonCreateResponseEventArgs{m_Data->VORoleInfo->RoleId, Object().Position()});
    // The ring has no end of its own, so its id is kept for DoCocoonActivated to remove it.
    m_EffectEntityId1 = The<EffectManager>().AddGameEffect(GameEffects::HelpRing, GameEffectData::Endless, *this);
    ShowRole();
}

void SpiderCocoon::ShowRole()
{
    // The model arrives through a callback; until then m_Role is null, which is why later code
    // tests it.
    LoadModelCopy(m_Scope, BattleRoleComposeEntityData::AssetOf(m_Data->VORoleInfo->RoleId),
                  *Object().Find("RoleContainer"), [this](SceneObject& role) {
                      m_Role = &role;
                      FaceCamera(role);
                      auto& animator = *role.FindInChildren<engine::Animator>();
                      animator.Set("IsShackle", true);
                      animator.SetSpeed(0.3f);
                  });
}

float SpiderCocoon::Duration() const { return GameConfig().BATTLE_SPIDER_COCOON_SAVE_DURATION; }

void SpiderCocoon::OnActivated()
{
    m_UiSpiderCocoon->ShowInfo(false);
    // Runs in the cocoon's scope because the rescue takes several seconds and uses the cocoon's
    // data throughout.
    m_Scope.Run([this] { return DoCocoonActivated(); });
}

Routine SpiderCocoon::DoCocoonActivated()
{
    // Releases the hero's pose first, then gives the tearing effect one second before the swap.
    if (m_Role) m_Role->FindInChildren<engine::Animator>()->Set("IsShackle", false);
    The<EffectManager>().AddGameEffect(CocoonTearsEffect, 5, Object().Position());
    co_await Seconds{1};
    // Hidden before the request below, so that model and real hero do not stand in the same place
    // together.
    if (m_Role) m_Role->SetActive(false);
    BattleRoleCreateRequestEventArgs request;
    request.RoleInfo = m_Data->VORoleInfo;
    request.BornPos = Object().Position();
    request.CreateType = RoleCreateType::Normal; // ignored: in this mode the team's rules always use Rescue
    Fire(request);
    // From here on the hero no longer counts as waiting for rescue, although the cocoon itself
    // stays for two more seconds.
    Fire(BattleSpiderCocoonRemoveResponseEventArgs{m_Data->VORoleInfo->RoleId});
    The<EffectManager>().RemoveGameEffect(m_EffectEntityId1);
    co_await Seconds{2};
    HideSelf();
}

void SpiderCocoon::OnHide(bool isShutdown)
{
    // ShowRole loads a new copy for each show, so a model left here would remain beside the next
    // one.
    if (m_Role) m_Role->Destroy();
    TimedVisitTrigger::OnHide(isShutdown);
}

}
