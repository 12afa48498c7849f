#pragma once
#include "game/battle/hud/one_at_a_time.h"
#include "game/ui/view.h"

namespace game {

// How much a big skill did: one banner after the other.
class BattleFormBattleReportPanel : public View {
public:
    using View::View;
    static std::string ShortForm(int64_t damage); // cut off, never rounded

private:
    void Bind() override;
    void Opened() override;
    void Play();
    struct Report {
        int RoleId;
        int64_t TotalDamage;
    };
    OneAtATime<Report> m_ReportInfoQueue;
};

}
