#pragma once
#include "game/save/views/relic_view.h"
#include "game/ui/view.h"

#include <functional>

// A relic in detail, within the forms that show many.
namespace game {

class RelicInfoPopupPanelBase : public View {
public:
    using View::View;

protected:
    void Bind() override;
    void Open(const VORelicItemInfo& relic); // shows it
    void Close() { SetVisible(false); }
    VORelicItemInfo m_Relic;
};

// With what can be done with it.
class RelicWearInfoPopupPanel : public RelicInfoPopupPanelBase {
public:
    using RelicInfoPopupPanelBase::RelicInfoPopupPanelBase;
    std::function<bool(const VORelicItemInfo&)> OnWear, OnLevelUp; // true: it went on, and this closes
    void Open(const VORelicItemInfo& relic, bool isWorn);

private:
    void Bind() override;
};

// As it is with one, two and three stars.
class RelicPokedexItemPopupPanel : public RelicInfoPopupPanelBase {
public:
    using RelicInfoPopupPanelBase::RelicInfoPopupPanelBase;
    void Open(const VORelicItemInfo& relic); // one with three stars

private:
    void Bind() override;
    int m_RelicList[3] = {};
};

// What it becomes, and what that takes.
class RelicLevelUpPopupPanel : public View {
public:
    using View::View;
    void Open(const VORelicItemInfo& relic);

private:
    void Bind() override;
    VORelicLevelUpInfo m_Data;
};

}
