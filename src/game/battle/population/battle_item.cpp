/*
 * Shows a battle item in the scene and lets a hero pick it up. Show builds the data, whose
 * constructor reads the asset name and the effect from the item's row; OnShow keeps a pointer to
 * that data, on which PickUp depends.
 */
#include "game/battle/population/battle_item.h"

#include "engine/motion/tween.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_battle_item_manager.h"
#include "game/battle/population/item_effects.h"
#include "game/data/rows/drops.h"
#include "game/data/tables.h"

namespace game {

BattleItemData::BattleItemData(int battleItemId)
    : SceneEntityData(battleItemId), Effect(ItemEffect::Find(GetDRBattleItem(battleItemId).EntityLogic))
{
    AssetName = engine::Name(GetDRBattleItem(battleItemId).AssetName);
}

void BattleItemBase::Show(int battleItemId, Vec3 position)
{
    const auto data = std::make_shared<BattleItemData>(battleItemId);
    data->Position = position;
    The<engine::Entities>().Show<BattleItemBase>(data);
}

void BattleItemBase::OnShow(engine::EntityData& data)
{
    Pickup::OnShow(data);
    m_Data = &dynamic_cast<BattleItemData&>(data);
    Object().SetName(engine::FormatWithoutCopy("BattleItem_{0}", m_Data->TypeId));
    Object().SetLocalScale({});
    LocalScaleTo(m_Scope, Object(), 1.2f, 0.5f).Ease(engine::Ease::OutBack);
    // An item without an effect, or whose effect has no height, stays at the height given to Show.
    if (m_Data->Effect && m_Data->Effect->Height)
        MoveYTo(m_Scope, Object(), *m_Data->Effect->Height, 0.5f).Ease(engine::Ease::InQuad);
}

bool BattleItemBase::PickUp(RoleBase&)
{
    // Returning before HideSelf leaves the item on the ground, so it can be tried again once its
    // effect is usable.
    if (m_Data->Effect && !m_Data->Effect->IsUsable()) return false;
    The<BattleManager>().BattleItems().OnBattleItemValidRequest(m_Data->TypeId);
    HideSelf();
    return true;
}

}
