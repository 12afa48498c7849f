#pragma once
#include "game/save/views/relic_view.h"
#include "game/ui/view.h"

namespace game {

// One relic, over the template RelicCell: its kind and stars, and below whose it is and what it awakens.
class RelicItem : public View {
public:
    using View::View;
    void Show(const VORelicItemInfo& relic) { Show(relic, true); }
    void Show(const VORelicItemInfo& relic, bool showRole);
};

const std::string& RelicTalentPicture(int talentType);

}
