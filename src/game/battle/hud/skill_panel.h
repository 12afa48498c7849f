#pragma once
#include "game/battle/population/battle_role_group.h"
#include "game/ui/view.h"

#include <set>

namespace game {

// Skills climb a track as they charge; what is ready waits on top.
class BattleFormRoleItemPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override;
    void Update(float elapsed, float realElapsed) override;
    void PlayCasterEffect(int skillId);
    struct RoleItem {
        int SkillId = 0, RoleEntityId = 0;
        Widget *Item = nullptr, *Picture = nullptr;
        int Lane = 0;
        float Share = 0; // charged, 0 to 1
    };
    RoleItem& ItemOf(const BattleUIRoleInfo& info);
    Widget& TakeItem(const BattleUIRoleInfo& info); // from the pool, showing this one
    void MakeRoom(float step);                      // so that each face is seen; step is the part of the way gone now

    std::vector<BattleUIRoleInfo> m_RoleInfos; // filled anew each frame
    std::vector<RoleItem> m_RoleItemList;
    std::vector<Widget*> m_ItemPool;
    std::set<int, std::less<>, engine::PoolAllocator<int>> m_SkillCasting; // cast, and not charging anew yet
    int m_StackNum = 0;
};

}
