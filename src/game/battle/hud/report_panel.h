#pragma once
#include "game/battle/hud/display_queue.h"
#include "game/ui/view.h"

namespace game {

// Shows the damage of ultimate skills in banners, one after the other.
class BattleFormBattleReportPanel : public View {
public:
    using View::View;
    static std::string ShortForm(int64_t damage); // rounded down, for example "123K"

private:
    void Bind() override;
    void OnOpened() override;
    void Play();
    struct Report {
        int RoleId;
        int64_t TotalDamage;
    };
    DisplayQueue<Report> m_ReportInfoQueue;
};

}
