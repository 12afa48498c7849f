#include "game/battle/control/spider_cocoon.h"

#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/world/physics.h"
#include "game/battle/combat/effects.h"
#include "game/battle/population/battle_role_compose_entity.h"
#include "game/battle/population/i_battle_role_group.h"
#include "game/battle/population/role_events.h"
#include "game/core/constants.h"
#include "game/data/config/game_config.h"
#include "game/save/views/role_view.h"

namespace game {

using engine::SceneObject;

// ---- Who hangs where

void BattleSpiderCocoonInfoManager::Init(Scope& battle)
{
    m_SpiderCocoonInfoDict.clear();
    battle.On<BattleSpiderCocoonCreateResponseEventArgs>([this](const auto& event) {
        if (!m_SpiderCocoonInfoDict.emplace(event.RoleId, event.BornPos).second)
            engine::Fail("hero {0} hangs in two cocoons", event.RoleId);
    });
    battle.On<BattleSpiderCocoonRemoveResponseEventArgs>(
        [this](const auto& event) { m_SpiderCocoonInfoDict.erase(event.RoleId); });
}

GuidePoints BattleSpiderCocoonInfoManager::GetSpiderCocoonPositions() const
{
    GuidePoints points;
    for (const auto& [role, place] : m_SpiderCocoonInfoDict) points.push_back({role, place});
    return points;
}

// ---- What floats over it

namespace {
constexpr int RingPoints = 25;
constexpr float RingRadius = 0.55f;

Vec3 OnRing(float share) // clockwise from the top
{
    const float angle = share * 2 * engine::Pi;
    return Vec3{std::sin(angle), std::cos(angle), 0} * RingRadius;
}
}

void UISpiderCocoon::OnCreate()
{
    m_Info = Object().Child("Info");
    m_ProgressNode = Object().Child("Ring");
    m_LightSpot = m_ProgressNode->Child("LightSpot");
    m_ProgressImg = m_ProgressNode->Get<engine::Line>();
}

void UISpiderCocoon::OnStart()
{
    m_Scope.Begin();
    m_Info->SetLocalScale({1, 1, 1});
    ScaleTo(m_Scope, *m_Info, 0.8f, 0.5f).Ease(engine::Ease::Linear).Loop(engine::Yoyo);
    const std::string key = "text_battle_title_rescue_dialogue_";
    m_Info->Below<engine::Text3D>()->SetText(engine::Text(key + std::to_string(The<engine::LookRandom>().Int(1, 4))));
}

void UISpiderCocoon::OnFrame(float)
{
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    for (SceneObject* part : {m_Info, m_ProgressNode}) part->SetForward(camera->Object().Forward());
}

void UISpiderCocoon::Reset()
{
    m_Info->SetActive(true);
    UpdateProgress(0, 1);
    HideProgressNode();
}

void UISpiderCocoon::UpdateProgress(float passTime, float maxTime)
{
    const float ratio = passTime / maxTime;
    for (int i = 0; i < RingPoints; ++i) m_ProgressImg->SetPoint(i, OnRing(ratio * float(i) / (RingPoints - 1)));
    m_LightSpot->SetLocalPosition(OnRing(ratio));
    m_ProgressNode->SetActive(ratio < 1);
}

void UISpiderCocoon::HideProgressNode() { m_ProgressNode->SetActive(false); }
void UISpiderCocoon::HideInfo() { m_Info->SetActive(false); }

// ---- The cocoon

void SpiderCocoon::OnInit()
{
    SceneEntity::OnInit();
    m_UiSpiderCocoon = Object().Below<UISpiderCocoon>(engine::Inactive::Too);
    auto& reach = Object().Add<engine::SphereCollider>();
    reach.SetRadius(3);
    reach.SetTrigger(true);
}

void SpiderCocoon::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<SpiderCocoonData&>(data);
    m_IsActivated = false;
    m_ActiveTimer = 0;
    m_UiSpiderCocoon->Reset();
    Fire(BattleSpiderCocoonCreateResponseEventArgs{m_Data->VORoleInfo->RoleId, Object().Position()});
    m_EffectEntityId1 = The<EffectManager>().AddGameEffect(10113, GameEffectData::Endless, *this);
    ShowRole();
}

void SpiderCocoon::ShowRole()
{
    ShowLooks(m_Scope, BattleRoleComposeEntityData::AssetOf(m_Data->VORoleInfo->RoleId),
              *Object().Child("RoleContainer"), [this](SceneObject& role) {
                  m_Role = &role;
                  FaceCamera(role);
                  auto& animator = *role.Below<engine::Animator>();
                  animator.Set("IsShackle", true);
                  animator.SetSpeed(0.3f);
              });
}

void SpiderCocoon::OnStay(engine::Collider& other)
{
    if (m_IsActivated || !Constant::Layer::IsInLayerMask(other.Object().Layer(), Constant::Layer::PlayerLayerMask))
        return;
    const float needed = GameConfig().BATTLE_SPIDER_COCOON_SAVE_DURATION;
    m_ActiveTimer += engine::Clock::Step;
    m_UiSpiderCocoon->UpdateProgress(m_ActiveTimer, needed);
    if (m_ActiveTimer < needed) return;
    m_IsActivated = true;
    m_UiSpiderCocoon->HideInfo();
    m_Scope.Run([this] { return DoCocoonActivated(); });
}

void SpiderCocoon::OnExit(engine::Collider& other)
{
    if (!m_IsActivated && Constant::Layer::IsInLayerMask(other.Object().Layer(), Constant::Layer::PlayerLayerMask))
        m_UiSpiderCocoon->HideProgressNode();
}

Routine SpiderCocoon::DoCocoonActivated()
{
    if (m_Role) m_Role->Below<engine::Animator>()->Set("IsShackle", false);
    The<EffectManager>().AddGameEffect(10302, 5, Object().Position());
    co_await Seconds{1};
    if (m_Role) m_Role->SetActive(false);
    BattleRoleCreateRequestEventArgs joins;
    joins.RoleInfo = m_Data->VORoleInfo;
    joins.BornPos = Object().Position();
    joins.CreateType = RoleCreateType::Normal; // the team makes a rescued one of him
    Fire(joins);
    Fire(BattleSpiderCocoonRemoveResponseEventArgs{m_Data->VORoleInfo->RoleId});
    The<EffectManager>().RemoveGameEffect(m_EffectEntityId1);
    co_await Seconds{2};
    HideSelf();
}

void SpiderCocoon::OnHide(bool isShutdown)
{
    if (m_Role) m_Role->Destroy();
    SceneEntity::OnHide(isShutdown);
}

}
