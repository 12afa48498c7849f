/*
 * Shows a recruit in two stages, first hanging from a parachute and then standing on the ground
 * until a hero touches him. The parachute entity puts a copy of the ground entity's model below
 * its own node and, once down, fires a create request that BattleRoleComposeManager answers with
 * the ground entity. When touched, that entity asks the same manager whether the recruit can join
 * and then fires the event that activates him. Models arrive some time after OnShow, so the code
 * has to work while a copy is still absent, and OnHide destroys the copies that were made.
 */
#include "game/battle/population/battle_role_compose_entity.h"

#include "engine/app/texts.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/effects.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/battle_role_compose_manager.h"
#include "game/core/asset_ids.h"
#include "game/core/asset_names.h"
#include "game/core/enums/heroes.h"
#include "game/core/sounds.h"

namespace game {

constexpr GameEffectId RecruitWaitsEffect = 10401;

using engine::SceneObject;

namespace {

const engine::Name IS_PARACHUTE{"IsParachute"};

// Shows an effect below the hero that depends on his strength level. Returns its id; 0: level 0 has no effect.
int ShowFootMark(engine::Entity& on, int composeLevel)
{
    return composeLevel > 0 ? The<EffectManager>().AddGameEffect(GameEffects::StrengthFootmark + composeLevel,
                                                                 GameEffectData::Endless, on)
                            : 0;
}

}

void FaceCamera(SceneObject& object) // turns the object around the vertical axis only
{
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    // Takes X and Z from the camera but the height from the object, so the object does not tilt. A
    // camera at (4, 10, -6) and an object at the origin give the target (4, 0, -6).
    const Vec3 eye = camera->Object().Position(), objectPosition = object.Position();
    object.LookAt({eye.X, objectPosition.Y, eye.Z});
}

void LoadModelCopy(Scope& scope, const std::string& name, SceneObject& parent,
                   std::function<void(SceneObject&)> onLoaded)
{
    const auto asset = The<engine::Assets>().Load<engine::Template>(AssetUtility::GetEntityAsset(name));
    // The callback holds `parent` by reference, so `parent` must still exist when the model
    // arrives. If loading fails, `onLoaded` is not called and the caller's reference stays null.
    scope.When(asset, [asset, name, &parent, then = std::move(onLoaded)] {
        if (!asset) return Log(engine::Level::Error, "加载资源失败！assetName:{0}", name);
        SceneObject& made = The<engine::World>().Make(*asset.Get(), &parent);
        made.SetLocalPosition({});
        made.SetLocalRotation({});
        then(made);
    });
}

// ---- Recruit with parachute

BattleRoleComposeParachuteEntityData::BattleRoleComposeParachuteEntityData(int roleId, int composeLevel)
    : SceneEntityData(roleId), ComposeLevel(composeLevel)
{
    AssetName = engine::Name(Asset);
}

void BattleRoleComposeParachuteEntity::OnShow(engine::EntityData& data)
{
    Parachute::OnShow(data);
    m_Data = &dynamic_cast<BattleRoleComposeParachuteEntityData&>(data);
    LoadModelCopy(m_Scope, BattleRoleComposeEntityData::AssetOf(m_Data->TypeId), *Object().Find("Role"),
                  [this](SceneObject& role) {
                      m_RoleModel = &role;
                      FaceCamera(role);
                      role.FindInChildren<engine::Animator>()->Set(IS_PARACHUTE, true);
                  });
    m_StrengthFootMarkEffectId = ShowFootMark(*this, m_Data->ComposeLevel);
    // The first callback takes the animator out of its parachute state, the last one ends the
    // flight. The model may still be loading at either point, hence the null checks here and in
    // Land.
    Descend(
        m_Data->TargetPosition,
        [this] {
            if (m_RoleModel) m_RoleModel->FindInChildren<engine::Animator>()->Set(IS_PARACHUTE, false);
        },
        0.6f, [this] { Land(); });
}

void BattleRoleComposeParachuteEntity::Land()
{
    // Hides the hanging copy, because the entity requested below brings its own copy of the same
    // model to the same position.
    if (m_RoleModel) m_RoleModel->SetActive(false);
    The<EffectManager>().RemoveGameEffect(std::exchange(m_StrengthFootMarkEffectId, 0));
    Fire(BattleRoleComposeEntityCreateRequestEventArgs{m_Data->TypeId, m_Data->ComposeLevel, m_Data->TargetPosition});
}

void BattleRoleComposeParachuteEntity::OnHide(bool isShutdown)
{
    if (m_RoleModel) m_RoleModel->Destroy();
    Parachute::OnHide(isShutdown);
}

// ---- Recruit on the ground

BattleRoleComposeEntityData::BattleRoleComposeEntityData(int roleId, int composeLevel, VONewWeaponInfo weaponInfo)
    : SceneEntityData(roleId), ComposeLevel(composeLevel), WeaponInfo(std::move(weaponInfo))
{
    AssetName = engine::Name(AssetOf(roleId));
}

void BattleRoleComposeEntity::OnShow(engine::EntityData& data)
{
    Pickup::OnShow(data);
    m_Data = &dynamic_cast<BattleRoleComposeEntityData&>(data);
    FaceCamera(Object());
    for (const int effect : {GameEffects::HelpRing, RecruitWaitsEffect})
        The<EffectManager>().AddGameEffect(effect, GameEffectData::Endless, *this);
    ShowFootMark(*this, m_Data->ComposeLevel);
    const int id = m_Data->TypeId;
    if (id != HeroId::MrV && id != HeroId::Lycuris) ShowWeapon("WeaponR"); // these two carry no weapon
    // Jarrow passes the check above as well, so he holds one copy of the same weapon in each hand.
    if (id == HeroId::Jarrow) ShowWeapon("WeaponL");
    Fire(BattleComposeSignEventArgs{this});
    if (m_Data->TipShowDuration > 0) {
        // The manager is told when the tip appears, not when the delay starts. Until then, further
        // parachutes can still bring a delay with them.
        m_Scope.After(m_Data->TipShowDuration, [] {
            TipManger::ShowComposite();
            The<BattleManager>().RoleCompose().SetTipTrgger();
        });
    }
}

void BattleRoleComposeEntity::ShowWeapon(const std::string& hand)
{
    SceneObject* point = Object().Find(hand);
    // Must come before front(), which is undefined for an empty vector. Without a hand node or a
    // weapon id the recruit stands there unarmed.
    if (!point || m_Data->WeaponInfo.WeaponAssetId.empty()) return;
    LoadModelCopy(m_Scope, Format("Weapon/Weapon{0}", m_Data->WeaponInfo.WeaponAssetId.front()), *point,
                  [this](SceneObject& weapon) { m_Extras.emplace_back(&weapon); });
}

// Leaves the team unchanged itself. The manager's handler for the fired event hides this entity
// and then requests a merge or a new hero.
bool BattleRoleComposeEntity::PickUp(RoleBase& hero)
{
    if (!The<BattleManager>().RoleCompose().CanJoin(m_Data->TypeId, m_Data->ComposeLevel)) return false;
    // Beside the mini gun no hero walks, so the recruit joins where he stands, not inside the hero who touched him.
    const SceneObject& marker = The<BattleManager>().GetMainRole() ? hero.Object() : Object();
    Fire(BattleRoleComposeActivatedResponseEventArgs{Id(), m_Data->TypeId, m_Data->ComposeLevel, marker.Position()});
    return true;
}

void BattleRoleComposeEntity::OnHide(bool isShutdown)
{
    for (const auto& extra : m_Extras) {
        if (extra) extra->Destroy();
    }
    m_Extras.clear();
    Pickup::OnHide(isShutdown);
}

}
