#pragma once
#include "game/battle/population/battle_role_group.h"
#include "game/ui/view.h"

#include <set>

namespace game {

// Shows ultimate skills as cards that move up a track while they charge. Ready skills wait at the top.
class BattleFormRoleItemPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    void PlayCasterEffect(int skillId);
    struct RoleItem {
        int SkillId = 0, RoleEntityId = 0;
        Widget *Item = nullptr, *Picture = nullptr;
        int Lane = 0;
        float Charge = 0; // charge of the skill, 0–1
    };
    RoleItem& ItemOf(const BattleUIRoleInfo& info);
    Widget& TakeItem(const BattleUIRoleInfo& info); // reuses a card to show this skill
    void SpreadCards(float step); // moves the pictures of the cards apart; `step`: share of the movement

    std::vector<BattleUIRoleInfo> m_RoleInfos; // updated in each frame
    std::vector<RoleItem> m_RoleItemList;
    std::vector<Widget*> m_ItemPool;
    std::set<int, std::less<>, engine::PoolAllocator<int>> m_SkillCasting; // ids of skills in use, not charging yet
    int m_StackNum = 0;
};

}
