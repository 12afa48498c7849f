#include "game/lobby/menu_side_panel.h"

#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/ui/red_tag_markers.h"

namespace game {

void MenuSidePanel::Bind()
{
    Click("unfoldBtn", [this] { Root().SetPage("unfold", 1 - Root().Page("unfold")); });
    Every(1, [this] { ShowTitles(); });
}

void MenuSidePanel::Show(LobbyPlace place)
{
    auto entries = Unlocked(Function::Sidebar) ? The<LobbyEntries>().Open(place) : std::vector<LobbyEntry>();
    m_Titles.clear(); // buttons are used again by other entries
    SetVisible(!entries.empty());
    if (entries.empty()) return;
    SetBtnData(At("first"), entries.back());
    entries.pop_back();
    Root().SetPage("num", !entries.empty());
    Cells("itemList", entries, [this](Widget& cell, const LobbyEntry& entry) { SetBtnData(cell, entry); });
    ShowTitles();
}

void MenuSidePanel::ShowTitles()
{
    for (const auto& [text, title] : m_Titles) {
        if (text) text->SetText(title());
    }
}

void MenuSidePanel::SetBtnData(Widget& button, const LobbyEntry& entry)
{
    button.At("icon").SetPicture(CommonUtility::GetLocalizationImgUrl(entry.Picture));
    button.At("name").SetText(entry.TextKey.empty() ? "" : engine::Text(entry.TextKey));
    if (entry.Title) m_Titles.emplace_back(&button.At("name"), entry.Title);
    button.SetPage(entry.Sheen);
    button.At("redTag").SetVisible(entry.RedDot != 0);
    if (entry.RedDot) The<RedTagMarkers>().Bind(m_Scope, entry.RedDot, button.At("redTag.effect"));
    button.OnClick([entry] {
        PlayUISound(entry.Sound);
        entry.Go();
    });
}

}
