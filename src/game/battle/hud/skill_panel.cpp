/*
 * Turns the charge states of the heroes' active skills into cards between two anchor points. In
 * each frame, Update reads the states, takes back the cards of heroes who are gone, finds or takes
 * a card for each skill and places it by charge; SpreadCards then separates the pictures. When a
 * skill starts, another widget from the same pool plays the flight, while m_SkillCasting hides the
 * listed card until charging restarts. A widget is either free in m_ItemPool or in use, so each
 * path that ends a use must push it back.
 */
#include "game/battle/hud/skill_panel.h"

#include "game/battle/control/battle_manager.h"
#include "game/battle/population/role_events.h"
#include "game/save/views/pictures.h"

namespace game {

void BattleFormRoleItemPanel::Bind()
{
    On<BattleRoleStartUseSkill2EventArgs>([this](const auto& event) { PlayCasterEffect(event.SkillId); });
}

void BattleFormRoleItemPanel::OnOpened()
{
    SetVisible(false);
    for (const RoleItem& card : m_RoleItemList) {
        card.Item->SetVisible(false);
        m_ItemPool.push_back(card.Item);
    }
    m_RoleItemList.clear();
    m_SkillCasting.clear();
    // No count of ready skills equals -1, so the first Update that finds skills sets the stack
    // label even when none is ready.
    m_StackNum = -1;
}

// Matches cards by skill id. The reference points into m_RoleItemList, so it must not be kept
// after another card is added or the list is sorted.
BattleFormRoleItemPanel::RoleItem& BattleFormRoleItemPanel::ItemOf(const BattleUIRoleInfo& info)
{
    for (RoleItem& card : m_RoleItemList) {
        if (card.SkillId == info.SkillId) return card;
    }
    RoleItem& made = m_RoleItemList.emplace_back(RoleItem{info.SkillId, 0, &TakeItem(info)});
    made.Picture = &made.Item->At("icon");
    return made;
}

Widget& BattleFormRoleItemPanel::TakeItem(const BattleUIRoleInfo& info)
{
    if (m_ItemPool.empty()) m_ItemPool.push_back(&At("cards").Add("Battle/RoleItem"));
    Widget& item = *m_ItemPool.back();
    m_ItemPool.pop_back();
    item.SetName(Format("Item_{0}", info.roleId));
    item.SetAlpha(1);
    item.SetScale(0.74f); // scale of a card with full charge; an animation may have changed it
    item.SetGrey(false);
    item.SetOrder(100); // draws the card above all waiting cards
    item.At("icon").SetScale(1);
    item.At("icon").SetMiddle({item.Width() / 2, item.Height() / 2});
    item.At("icon.RoleItemRoleIcon.icon").SetPicture(Pictures::RoleIcon(info.roleId));
    item.At("icon.SkillIcon").SetPicture(info.SkillIcon);
    return item;
}

void BattleFormRoleItemPanel::Update(float elapsed, float)
{
    The<BattleManager>().BattleRoleGroup().GetRoleActiveSkillStates(m_RoleInfos);
    SetVisible(!m_RoleInfos.empty());
    if (m_RoleInfos.empty()) return;
    // Runs before the loop below, so that widgets freed here can serve new skills in the same
    // frame.
    std::erase_if(m_RoleItemList, [this](const RoleItem& card) {
        const auto isHis = [&](const auto& info) { return info.roleEntityId == card.RoleEntityId; };
        if (std::any_of(m_RoleInfos.begin(), m_RoleInfos.end(), isHis)) return false;
        card.Item->SetVisible(false);
        m_ItemPool.push_back(card.Item);
        return true;
    });
    const Widget &top = At("topPoint"), &bottom = At("bottomPoint");
    int ready = 0, index = 0;
    for (const BattleUIRoleInfo& info : m_RoleInfos) {
        RoleItem& card = ItemOf(info);
        card.RoleEntityId = info.roleEntityId;
        card.Lane = index++ % 2;
        // A charge below 0.1 means that charging has begun again; only then does the listed card
        // reappear.
        if (info.CDPercent < 0.1f) m_SkillCasting.erase(info.SkillId);
        const bool isCasting = m_SkillCasting.contains(info.SkillId);
        const float share = card.Charge = std::clamp(info.CDPercent, 0.f, 1.f);
        card.Item->SetVisible(!isCasting);
        card.Item->SetX(bottom.X() + (top.X() - bottom.X()) * share);
        card.Item->SetY(bottom.Y() + (top.Y() - bottom.Y()) * share);
        // A charge of 0.75 gives 0.5 + 0.25 * 0.5 = 0.625; up to 0.5, the card stays small and
        // grey.
        if (share < 0.99f) card.Item->SetScale(share <= 0.5f ? 0.5f : 0.5f + (share - 0.5f) * 0.5f);
        if (share < 0.99f) card.Item->SetGrey(share <= 0.5f);
        ready += info.CDPercent >= 1 && !isCasting;
    }
    // At 60 frames per second the step is 12 / 60 = 0.2. Frames of 1/12 s or longer put the
    // pictures straight into place.
    SpreadCards(std::min(1.f, elapsed * 12));
    if (std::exchange(m_StackNum, ready) == ready) return;
    At("stackNum").SetVisible(ready > 1);
    // Counts the ready skills beyond the first: three ready ones show 2.
    At("stackNum.numText").SetText(std::to_string(ready - 1));
}

// Arranges the cards' pictures by charge, the most charged one at the top, so that they do not overlap; many pictures
// use two lanes. The cards themselves do not move.
void BattleFormRoleItemPanel::SpreadCards(float step)
{
    // The skill id decides between equal charges, which are common because full cards all have
    // charge 1.
    std::sort(m_RoleItemList.begin(), m_RoleItemList.end(), [](const RoleItem& a, const RoleItem& b) {
        return a.Charge != b.Charge ? a.Charge > b.Charge : a.SkillId < b.SkillId;
    });
    const bool areMany = m_RoleItemList.size() > 4;
    const float size = areMany ? 0.9f : 1, apart = areMany ? 82 : 92;
    float free[] = {-1000, -1000}; // for each lane of pictures: y of the first free position
    int order = int(m_RoleItemList.size());
    for (const RoleItem& card : m_RoleItemList) {
        card.Item->SetOrder(order--);
        if (!card.Item->IsVisible()) continue;
        float& next = free[areMany ? card.Lane : 0];
        // With one lane, cards at y 10 and 40 get pictures at 10 and 10 + 92 = 102. Hidden cards
        // take no space.
        const float y = std::max(card.Item->Y(), next), scale = card.Item->Scale();
        next = y + apart;
        const float lane = areMany && !card.Lane ? -88 : 0; // moves pictures in lane 0 away from the screen's edge
        // The picture lies inside the scaled card, so screen distances are divided by the scale:
        // 46 units at scale 0.5 become 92.
        const Vec2 middle{card.Item->Width() / 2 + lane / scale,
                          card.Item->Height() / 2 + (y - card.Item->Y()) / scale};
        Widget& picture = *card.Picture;
        const Vec2 now{picture.X() + picture.Width() / 2, picture.Y() + picture.Height() / 2};
        picture.SetScale(size);
        picture.SetMiddle(now + (middle - now) * step);
    }
}

void BattleFormRoleItemPanel::PlayCasterEffect(int skillId)
{
    const auto info = std::find_if(m_RoleInfos.rbegin(), m_RoleInfos.rend(),
                                   [skillId](const auto& item) { return item.SkillId == skillId; });
    if (info == m_RoleInfos.rend()) return;
    // This widget is not in m_RoleItemList, so SpreadCards neither moves it nor lowers its drawing
    // order.
    Widget& flying = TakeItem(*info);
    flying.SetX(At("topPoint").X());
    flying.SetY(At("topPoint").Y());
    flying.SetVisible(true);
    flying.At("effect").PlayEffect();
    flying.Play("t0", [this, &flying] {
        flying.SetVisible(false);
        m_ItemPool.push_back(&flying);
    });
    m_SkillCasting.insert(skillId);
}

}
