#pragma once
#include "game/save/views/relic_view.h"
#include "game/ui/view.h"

namespace game {

// A relic cell, using the template RelicCell. Shows the relic's type and stars, its hero and its talents.
class RelicItem : public View {
public:
    using View::View;
    void Show(const VORelicItemInfo& relic) { Show(relic, true); }
    void Show(const VORelicItemInfo& relic, bool showRole);
};

const std::string& RelicTalentPicture(int talentType);

}
