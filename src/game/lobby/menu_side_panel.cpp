/*
 * Turns lobby entries into buttons: MenuSidePanel asks for the entries of a slot and gives each
 * one to a LobbyButton, which keeps a copy and opens it on a click. Titles and shine can change
 * while a button is shown, so they are read again every second.
 */
#include "game/lobby/menu_side_panel.h"
#include "game/meta/function_unlock.h"

#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/lobby/menue_ready_mask_component.h"
#include "game/ui/red_tag_markers.h"

namespace game {

void LobbyButton::Bind()
{
    BindClick("", [this] {
        PlayUISound(m_Entry.Sound);
        const LobbyEntry entry = m_Entry; // copied, because Go can assign another entry to this button
        if (!entry.OpensBehindMask) return entry.Open();
        // The entry opens once the mask has covered the lobby. While an earlier mask is still
        // visible, ShowMask ignores the call and this click opens nothing.
        The<MenueReadyMaskComponent>().ShowMask(0, [entry] { entry.Open(); });
    });
    Every(1, [this] {
        if (m_Entry.Title) At("name").SetText(m_Entry.Title());
        if (m_Entry.IsShining) Root().SetPage(m_Entry.IsShining());
    });
}

void LobbyButton::Show(const LobbyEntry& entry)
{
    m_Entry = entry;
    Root().SetPage(entry.IsShining ? entry.IsShining() : entry.AlwaysShines);
    At("icon").SetPicture(CommonUtility::GetLocalizationImgUrl(entry.Picture));
    // A title function takes precedence over a text key; without either the name is empty.
    At("name").SetText(entry.Title ? entry.Title() : entry.TextKey.empty() ? "" : engine::Text(entry.TextKey));
    if (entry.Progress) At("progress").SetAmount(entry.Progress());
    At("redTag").SetVisible(entry.RedDot != 0);
    if (entry.RedDot) The<RedTagMarkers>().Bind(m_Scope, entry.RedDot, At("redTag.effect"));
}

void MenuSidePanel::Bind()
{
    BindClick("unfoldBtn", [this] {
        Root().SetPage("unfold", 1 - Root().PageIndex("unfold"));
        At("unfoldBtn").IgnoreDoubleTap();
    });
    ShowUntilListEnd("more", "itemList");
}

void MenuSidePanel::Show(LobbySlot slot)
{
    auto entries =
        IsUnlocked(Function::Sidebar) ? The<LobbyEntries>().AvailableEntries(slot) : std::vector<LobbyEntry>();
    SetVisible(!entries.empty());
    if (entries.empty()) return;
    // The last entry goes to the button that stays visible. It is removed before the list is
    // filled, or it would appear twice.
    ViewOf<LobbyButton>(At("first")).Show(entries.back());
    entries.pop_back();
    Root().SetPage("num", !entries.empty());
    FillList<LobbyButton>("itemList", entries);
}

}
