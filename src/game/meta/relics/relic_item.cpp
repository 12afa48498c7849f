/*
 * Draws a relic cell by turning the relic's quality, type, star and talents into picture addresses
 * and a star page.
 */
#include "game/meta/relics/relic_item.h"

#include "game/save/views/pictures.h"

namespace game {

const std::string& RelicTalentPicture(int talentType)
{
    return Pictures::Address("Ui_RelicWear/relictalent_", talentType);
}

void RelicItem::Show(const VORelicItemInfo& relic, bool showRole)
{
    At("bg").SetPicture(Pictures::Address("Ui_RelicWear/relicbg_", relic.Quality));
    At("icon").SetPicture(Pictures::Address("Ui_RelicWear/relicicon_", relic.RelicType));
    At("stars").SetPage(relic.Star);
    // Puts the hero's portrait, if wanted, in front of the talent icons in a single list. Index 0
    // of RoleAndTalentId is not a talent, so the loop starts at 1.
    std::vector<std::string> icons;
    if (showRole) icons.push_back(Pictures::RoleIcon(relic.RoleId));
    for (size_t i = 1; i < relic.RoleAndTalentId.size(); ++i)
        icons.push_back(RelicTalentPicture(relic.RoleAndTalentId[i]));
    FillList("talent", icons, [](Widget& cell, const std::string& icon) { cell.At("icon").SetPicture(icon); });
}

}
