/*
 * Carries an air drop from its fall to its effect. A parachute lands and shows a crate; the opened
 * crate draws one content by weight and shows the entity class named in that content's table row;
 * the content then acts through BattleAirDropManager after a touch, a flight to a hero or the
 * arrival of a helicopter. The stages hand on one air drop id, and
 * BattleAirDropRemoveResponseEventArgs reports it when the drop fails, is used or needs no
 * fetching. The OnShow methods reset what an earlier use of the entity may have left behind.
 */
#include "game/battle/population/air_drops.h"

#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/fade_outs.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_air_drop_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/flight.h"
#include "game/battle/population/item_effects.h"
#include "game/battle/register.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/sounds.h"
#include "game/data/rows/drops.h"
#include "game/data/tables.h"

namespace game {

constexpr GameEffectId CrateLandsEffect = 10111;
constexpr GameEffectId CrateWaitsEffect = 10112;
constexpr GameEffectId HeroCrateOpensEffect = 10114;
constexpr GameEffectId CrateOpensEffect = 10115;
constexpr GameSoundId CrateLandsSound = 12002;
constexpr GameSoundId CrateOpensSound = 12003;
constexpr GameSoundId HeroCrateOpensSound = 12004;
constexpr GameSoundId ReviveCrateSound = 12005;
constexpr GameSoundId ReviveCrateOpensSound = 12006;
constexpr GameSoundId HelicopterLeavesSound = 12007;
constexpr GameSoundId HelicopterSound = 12008;

namespace {
BattleAirDropManager& Manager() { return The<BattleManager>().AirDrops(); }
void ShowEffect(int id, float seconds, Vec3 position, float scale = 1)
{
    The<EffectManager>().AddGameEffect(id, seconds, position, {}, scale);
}
}

// ---- Parachute

AirDropParachuteData::AirDropParachuteData(IntLists airDropLib, int boxType)
    : AirDropLib(std::move(airDropLib)), BoxType(AirDropBoxType(boxType))
{
    AssetName = engine::Name(Asset);
}

void AirDropParachute::OnShow(engine::EntityData& data)
{
    Parachute::OnShow(data);
    const auto& dropData = dynamic_cast<AirDropParachuteData&>(data);
    // Landing hides this part, so it must be switched on again for each descent.
    Object().Find("Airdrop_Box")->SetActive(true);
    Descend(
        dropData.TargetPosition, [] {}, 0, [this, &dropData] { OnMoveComplete(dropData); });
}

void AirDropParachute::OnMoveComplete(const AirDropParachuteData& dropData)
{
    // The crate on the ground is an entity of its own; without this line, the parachute's crate
    // would remain visible in the same place.
    Object().Find("Airdrop_Box")->SetActive(false);
    if (dropData.BoxType != AirDropBoxType::AirDropTriggerBox && dropData.BoxType != AirDropBoxType::AirDropAutoBox)
        return;
    if (!CanHeroesReach(dropData.TargetPosition)) // the arena of a boss was closed during the fall
        return Fire(BattleAirDropRemoveResponseEventArgs{dropData.Id});
    const auto box = std::make_shared<AirDropBoxData>(dropData.Id, dropData.AirDropLib, dropData.BoxType);
    box->Position = dropData.TargetPosition;
    The<engine::Entities>().Show<AirDropBox>(box);
}

// ---- Crate

AirDropBoxData::AirDropBoxData(int uid, IntLists airDropLib, AirDropBoxType boxType)
    : Uid(uid), AirDropLib(std::move(airDropLib)), BoxType(boxType)
{
    AssetName = engine::Name(Asset);
}

void AirDropBox::OnShow(engine::EntityData& data)
{
    Pickup::OnShow(data);
    m_Data = &dynamic_cast<AirDropBoxData&>(data);
    m_IsActivated = false;
    PlayGameSound(CrateLandsSound, &Object());
    ShowEffect(CrateLandsEffect, 3, Object().Position());
    Fire(BattleAirDropCreateResponseEventArgs{m_Data->Uid, Object().Position()});
    // A crate that opens itself skips the waiting effects, which only invite a hero to come.
    if (m_Data->BoxType == AirDropBoxType::AirDropAutoBox) return Open();
    m_Scope.After(0.5f, [this] {
        // A hero may have opened the crate within this half second; the endless effects would then
        // start on a crate about to vanish.
        if (m_IsActivated) return;
        for (const int effect : {CrateWaitsEffect, GameEffects::HelpRing})
            The<EffectManager>().AddGameEffect(effect, GameEffectData::Endless, *this);
    });
}

void AirDropBox::OnHide(bool isShutdown)
{
    // An opened crate stays silent here because its content, which has the same id, reports the
    // removal later. At shutdown no event is sent.
    if (!isShutdown && !m_IsActivated) Fire(BattleAirDropRemoveResponseEventArgs{m_Data->Uid});
    Pickup::OnHide(isShutdown);
}

bool AirDropBox::PickUp(RoleBase&)
{
    // Opening takes 0.1 s, in which more touches can arrive. Without this check each of them would
    // create another content.
    if (!m_IsActivated) Open();
    return true;
}

void AirDropBox::Open()
{
    // Set at once and not after the delay, because PickUp, OnHide and the waiting effects rely on
    // it.
    m_IsActivated = true;
    m_Scope.After(0.1f, [this] {
        ShowEffect(CrateOpensEffect, 5, Object().Position());
        PlayGameSound(CrateOpensSound);
        // Reads the crate's data and position, so it comes before HideSelf.
        CreateAirDropPropsEntity();
        HideSelf();
    });
}

// Filters a copy at each call, since what helps the heroes changes during the battle. Removed
// entries lose their weight too: of contents weighted 30 and 70, the first is the only candidate
// while the second is useless.
IntLists AirDropBox::UsefulLibrary() const
{
    IntLists library = m_Data->AirDropLib;
    std::erase_if(library,
                  [](const Ints& entry) { return !ItemEffect::IsUseful(GetDRAirDropBase(entry.at(0)).ItemType); });
    return library;
}

void AirDropBox::CreateAirDropPropsEntity() const
{
    const int id = CommonUtility::GetWeightID(UsefulLibrary());
    // Without a content, nothing else would report the end of this air drop, so the crate does it
    // here.
    if (id < 1) {
        Log(engine::Level::Info, "空投道具id={0}", id);
        return Fire(BattleAirDropRemoveResponseEventArgs{m_Data->Uid});
    }
    const auto prop = std::make_shared<AirDropPropsData>(id, m_Data->Uid);
    prop->Position = Object().Position();
    // The table row names the class to create, which must be among those added in
    // RegisterAirDrops.
    The<engine::Entities>().Show(GetDRAirDropBase(id).EntityClass, prop);
}

// ---- Content of a crate

std::string AirDropPropsData::AssetOf(const DRAirDropBase& row) { return "AirDropObjects/Item/" + row.AssetName; }

// Two ids meet here: airDropId selects the table row of the content, while uid identifies the air
// drop that brought it.
AirDropPropsData::AirDropPropsData(int airDropId, int uid)
    : SceneEntityData(airDropId), Uid(uid), AirDropItemType(GetDRAirDropBase(airDropId).ItemType)
{
    AssetName = engine::Name(AssetOf(GetDRAirDropBase(airDropId)));
}

void AirDropPropBase::OnShow(engine::EntityData& data)
{
    Pickup::OnShow(data);
    m_DropData = &dynamic_cast<AirDropPropsData&>(data);
    m_IsRemovalNotified = false;
}

void AirDropPropBase::PopUp()
{
    Object().SetLocalScale({0.2f, 0.2f, 0.2f});
    MoveYTo(m_Scope, Object(), 2, 0.2f).Ease(engine::Ease::InQuad);
    // OutBack grows slightly past full size before it settles, which gives the content a small
    // bounce.
    LocalScaleTo(m_Scope, Object(), 1, 0.2f).Ease(engine::Ease::OutBack);
}

void AirDropPropBase::NotifyRemoved()
{
    // Sends the event at most once per showing. Contents that report early can therefore still
    // pass through OnHide, which calls this again.
    if (!std::exchange(m_IsRemovalNotified, true)) Fire(BattleAirDropRemoveResponseEventArgs{m_DropData->Uid});
}

void AirDropPropBase::OnHide(bool isShutdown)
{
    if (!isShutdown) NotifyRemoved();
    Pickup::OnHide(isShutdown);
}

void AirDropProp_Common::OnShow(engine::EntityData& data)
{
    AirDropPropBase::OnShow(data);
    // The effect is endless, so its id is kept for OnHide to remove it.
    m_RingId = The<EffectManager>().AddGameEffect(GameEffects::HelpRing, GameEffectData::Endless, *this);
    PopUp();
    Manager().ShowContent(m_DropData->Uid, m_DropData->AirDropItemType);
}

void AirDropProp_Common::OnHide(bool isShutdown)
{
    if (!isShutdown) The<EffectManager>().RemoveGameEffect(m_RingId);
    AirDropPropBase::OnHide(isShutdown);
}

bool AirDropProp_Common::PickUp(RoleBase&)
{
    // Returning false leaves the content on the ground for a later touch. An item type without an
    // ItemEffect passes this check.
    if (const ItemEffect* effect = ItemEffect::Find(m_DropData->AirDropItemType); effect && !effect->IsUsable())
        return false;
    // A random hero gets the item, not necessarily the hero who touched it.
    const RoleBase* role = The<BattleManager>().GetRandomRole();
    if (!role) return false;
    Manager().AirDropGetCommon(m_DropData->AirDropItemType, role->GetRoleData().TypeId);
    HideSelf();
    return true;
}

void AirDropProp_StrengthAttrs::OnShow(engine::EntityData& data)
{
    AirDropPropBase::OnShow(data);
    PopUp();
    m_Role = {};
    m_RoleId = 0;
    // Leaves a second for the pop-up before the flight to a hero can begin.
    m_WaitTime = 1;
    m_IsUsed = false;
}

void AirDropProp_StrengthAttrs::OnUpdate(float elapsed, float realElapsed)
{
    AirDropPropBase::OnUpdate(elapsed, realElapsed);
    // Speed: share of the remaining distance covered per second. Reach: metres from the hero at which the bonus has
    // arrived.
    constexpr float Speed = 8, Reach = 0.8f;
    m_WaitTime -= elapsed;
    if (m_WaitTime >= 0 || m_IsUsed) return;
    // With no hero at hand and nobody left who could use the growth, the content would wait
    // forever, so it goes.
    if (!m_Role && !ItemEffect::IsUseful(m_DropData->AirDropItemType)) return HideSelf();
    // IsAssigned must come first because it fills m_Role. The role can still be empty or dead
    // afterwards; the content then hovers until the hero is back.
    if (!IsAssigned() || !m_Role || m_Role->IsDead()) return;
    const Vec3 position = Object().Position(), heroPosition = m_Role->Object().Position();
    Object().SetLocalScale(Lerp(Object().LocalScale(), Vec3{0.3f, 0.3f, 0.3f}, elapsed * 4));
    // The step shrinks with the distance: at 4 metres and 60 frames per second it is 4 * 8 / 60,
    // about 0.53 metres. Reach ends the approach, which would otherwise only get slower and
    // slower.
    if (!FlyTo(Object(), heroPosition, Distance(position, heroPosition) * Speed * elapsed, Reach)) return;
    // Stops further updates during the 0.8 s before HideSelf, so that the hero grows only once.
    m_IsUsed = true;
    // Scale zero makes the content invisible while the entity lives on to play the sound.
    Object().SetLocalScale({});
    Manager().AirDropGetGrowth(m_Role->GetRoleData().TypeId, m_Role->GetRoleData().ComposeLevel);
    m_Scope.After(0.8f, [this] {
        PlayGameSound(HeroCrateOpensSound);
        HideSelf();
    });
}

// Keeps the first choice for good: once m_RoleId is set, only that hero is looked up again, never
// a nearer one. The result is therefore also true while he is absent and m_Role is empty.
bool AirDropProp_StrengthAttrs::IsAssigned()
{
    constexpr float Range = 8;
    const auto& team = The<BattleManager>().BattleRoleGroup();
    if (!m_Role)
        m_Role = m_RoleId == 0 ? team.GetCanAttrStrengthRole(Object().Position(), Range) : team.GetRoleById(m_RoleId);
    if (m_Role) m_RoleId = m_Role->GetRoleData().TypeId;
    return m_RoleId != 0;
}

int AirDropProp_ReviveRole::PendingRevivals()
{
    int count = 0;
    for (engine::Entity* entity : The<engine::Entities>().InGroup("Drop")) {
        // The group also holds other kinds of drops, such as helicopters; the cast gives null for
        // them and they add nothing.
        const auto* prop = dynamic_cast<AirDropProp_ReviveRole*>(entity);
        count += prop && prop->m_IsPending;
    }
    return count;
}

// Runs a fixed timeline. The helicopter appears after 1.6 s and needs 2 s to arrive, while the
// content hides itself after 5.1 s. It is thus normally still there when the helicopter clears
// m_IsPending; keep this order when changing a delay.
void AirDropProp_ReviveRole::OnShow(engine::EntityData& data)
{
    AirDropPropBase::OnShow(data);
    m_IsPending = true;
    NotifyRemoved(); // removes the arrow to this content: the player does not have to fetch it
    auto& fade = Object().GetOrAdd<EffectFadeOutEntity1>();
    fade.Reset();
    Object().SetLocalScale({1.8f, 1.8f, 1.8f});
    m_Scope.Run([this, &fade]() -> Routine {
        PlayGameSound(ReviveCrateSound, &Object());
        co_await Seconds(1.5f);
        m_IsPending = false; // reset first: IsUseful counts all pending revivals
        m_IsPending = ItemEffect::IsUseful(m_DropData->AirDropItemType);
        if (!m_IsPending) { // no dead hero is left to revive
            HideSelf();
            co_return;
        }
        ShowEffect(HeroCrateOpensEffect, 1.5f, Object().Position(), 1.8f);
        PlayGameSound(ReviveCrateOpensSound, &Object());
        co_await Seconds(0.1f);
        const auto helicopter = std::make_shared<AirDropHelicopterData>(Object().Position(), *this);
        // The flight starts above the team and leads to the content, whose position was passed as
        // the target.
        helicopter->Position = The<BattleManager>().TeamPosition();
        The<engine::Entities>().Show<AirDropHelicopter>(helicopter);
        co_await Seconds(0.5f);
        Object().FindInChildren<engine::Animator>()->Set("IsClose", 1);
        co_await Seconds(1);
        PlayGameSound(HelicopterLeavesSound, &Object());
        co_await Seconds(1);
        fade.FadeOut(0.3f);
        co_await Seconds(1);
        HideSelf();
    });
}

AirDropHelicopterData::AirDropHelicopterData(Vec3 targetPosition, AirDropProp_ReviveRole& reviveItem)
    : TargetPosition(targetPosition), ReviveItem(&reviveItem)
{
    AssetName = engine::Name("AirDropObjects/AirDropHelicopter");
}

void AirDropHelicopter::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    const auto& dropData = dynamic_cast<AirDropHelicopterData&>(data);
    m_EnterSoundId = PlayGameSound(HelicopterSound, &Object());
    // The direction is zero if start and target share the same horizontal position. The helicopter
    // then keeps its orientation, and its departure below covers no distance.
    const Vec3 direction = Normalize((dropData.TargetPosition - dropData.Position).Horizontal());
    if (direction != Vec3()) Object().SetForward(direction);
    engine::Sequence flight(m_Scope);
    flight.Add(MoveTo(m_Scope, Object(), dropData.TargetPosition, 2)).Call([&dropData] {
        // The revival stops counting as pending on arrival, just before the hero returns. The
        // reference is checked because the content may have been removed during the flight.
        if (dropData.ReviveItem) dropData.ReviveItem->m_IsPending = false;
        // Asks for the position again, since the team may have moved during the two seconds of
        // flight.
        Manager().AirDropGetRevive(The<BattleManager>().TeamPosition());
    });
    // Hovers for 3 s and then flies 30 units onward in the same direction, so the helicopter hides
    // 7 s after it appeared.
    flight.Wait(3).Add(MoveTo(m_Scope, Object(), dropData.TargetPosition + direction * 30, 2)).Call([this] {
        HideSelf();
    });
}

void AirDropHelicopter::OnHide(bool isShutdown)
{
    // Clears the id, so that a later call cannot stop a sound that this showing did not start.
    StopSound(std::exchange(m_EnterSoundId, 0));
    SceneEntity::OnHide(isShutdown);
}

void AirDropLine::Show(Vec3 position)
{
    const auto data = std::make_shared<SceneEntityData>();
    data->AssetName = engine::Name("AirDropObjects/AirDropLine");
    data->Position = position;
    The<engine::Entities>().Show<AirDropLine>(data);
}

void AirDropLine::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    auto& fade = Object().GetOrAdd<EffectFadeOutEntity1>();
    fade.Reset();
    // The fade lasts from second 2 to second 3, when the rope is hidden; change both times
    // together.
    m_Scope.After(2, [&fade] { fade.FadeOut(1); });
    m_Scope.After(3, [this] { HideSelf(); });
}

// Adds just the classes that crates create by the name in the table; the other entities here are
// shown by their C++ type.
void RegisterAirDrops(engine::EntityClasses& entities)
{
    entities.Add<AirDropProp_Common, AirDropProp_StrengthAttrs, AirDropProp_ReviveRole>();
}

}
