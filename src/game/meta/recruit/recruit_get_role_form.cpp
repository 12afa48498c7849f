#include "game/meta/recruit/recruit_get_role_form.h"

#include "engine/app/forms.h"
#include "game/core/form_ids.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/pictures.h"

#include <algorithm>

namespace game {

void RevealHeroes(const std::vector<VOUIItemInfo>& rewards, std::function<void()> then)
{
    RecruitGetRoleFormData data;
    for (const VOUIItemInfo& reward : rewards) {
        if (reward.Type != UIItemTypeEnum::Role) continue;
        data.VORoleInfos.emplace_back(reward.ID);
        data.VORoleInfos.back().SetNew(reward.IsNew);
    }
    if (data.VORoleInfos.empty()) return then();
    data.CallBack = std::move(then);
    The<engine::Forms>().Open(UIFormId::RecruitGetRoleForm, std::move(data));
}

// ---- Heroes

void RecruitGetRoleForm::Bind()
{
    Click("BlockTouch", [this] {
        if (m_Index < m_Data.VORoleInfos.size())
            ShowRole();
        else
            CloseOnce();
    });
    Click("btnSkip", 60401, [this] { CloseOnce(); });
}

void RecruitGetRoleForm::Opened()
{
    m_Data = Need<RecruitGetRoleFormData>();
    if (m_Data.VORoleInfos.empty()) engine::Fail("there is no hero to show");
    m_Index = 0;
    m_IsClose = false;
    PlayUISound(60400);
    ShowRole();
}

void RecruitGetRoleForm::ShowRole()
{
    const VONewRoleInfo& role = m_Data.VORoleInfos.at(m_Index++);
    for (const char* place : {"effect0", "effect1"}) At(place).PlayEffect();
    Root().Play("come");
    At("role").SetPicture(role.RoleVertan);
    Root().SetPage("isNew", !role.IsNewGain);
    At("roleName.name2").SetText(role.RoleName);
    At("roleName.locationImg").SetPicture(Pictures::Profession(role.RoleProfession));
    At("roleName.location").SetText(role.LocationCareer);
    At("roleName.star").SetPage(role.RoleStar);
}

void RecruitGetRoleForm::CloseOnce()
{
    if (std::exchange(m_IsClose, true)) return;
    const auto callback = m_Data.CallBack;
    Close();
    if (callback) callback();
}

std::any RecruitGetRoleForm::Sample()
{
    VONewRoleInfo julia(1007), daric(1001);
    julia.SetNew(true);
    return RecruitGetRoleFormData{{julia, daric}, {}};
}

// ---- The box

void OpenBoxForm::Bind()
{
    Click("bg", [this] {
        if (std::exchange(m_IsOpen, true)) return;
        PlayUISound(60300 + m_Quality);
        At("effect").PlayEffect();
        Root().SetPage("state", 1);
        Root().Play("open", [this] {
            m_IsDone = true;
            Close();
        });
    });
}

void OpenBoxForm::Opened()
{
    const auto& data = Need<OpenBoxFormData>();
    m_Quality = 1;
    for (const VOUIItemInfo& item : data.VOUIItemInfos) m_Quality = std::clamp(item.Quality, m_Quality, 6);
    m_IsOpen = m_IsDone = false;
    Root().SetPage("quality", m_Quality);
    Root().SetPage("state", 0);
    Root().Play("come");
    PlayMusic(6001);
}

void OpenBoxForm::Closed()
{
    PlayMusic(1001);
    const auto callback = Need<OpenBoxFormData>().CallBack;
    if (m_IsDone && callback) callback();
}

std::any OpenBoxForm::Sample() { return OpenBoxFormData{{}, {RewardUtility::VOItemInfoToVOUIItemInfo({1002, 60})}}; }

}
