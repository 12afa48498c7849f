#pragma once
#include "game/save/views/relic_view.h"
#include "game/ui/view.h"

#include <functional>

// Popups with the details of a relic.
namespace game {

class RelicInfoPopupPanelBase : public View {
public:
    using View::View;

protected:
    void Bind() override;
    void Open(const VORelicItemInfo& relic); // shows the popup
    void Close() { SetVisible(false); }
    VORelicItemInfo m_Relic;
};

// Details with buttons to wear, merge or remove the relic.
class RelicWearInfoPopupPanel : public RelicInfoPopupPanelBase {
public:
    using RelicInfoPopupPanelBase::RelicInfoPopupPanelBase;
    std::function<bool(const VORelicItemInfo&)> OnWear, OnLevelUp; // called by the buttons; true: closes this popup
    void Open(const VORelicItemInfo& relic, bool isWorn);

private:
    void Bind() override;
};

// Shows the details of a relic, with tabs for its versions with one, two and three stars.
class RelicPokedexItemPopupPanel : public RelicInfoPopupPanelBase {
public:
    using RelicInfoPopupPanelBase::RelicInfoPopupPanelBase;
    void Open(const VORelicItemInfo& relic); // `relic`: the version with three stars

private:
    void Bind() override;
    int m_RelicList[3] = {};
};

// Shows the next level of a relic and the copies needed to merge.
class RelicLevelUpPopupPanel : public View {
public:
    using View::View;
    void Open(const VORelicItemInfo& relic);

private:
    void Bind() override;
    VORelicLevelUpInfo m_Data;
};

}
