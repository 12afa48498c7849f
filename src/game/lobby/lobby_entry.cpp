/*
 * Holds the buttons and pages that features register for the lobby, and decides which can be shown
 * now. Add keeps them sorted, AvailableEntries filters them by slot and condition, and Open runs
 * the entry's own action or opens its form.
 */
#include "game/lobby/lobby_entry.h"
#include "game/meta/function_unlock.h"

#include "engine/app/forms.h"
#include "engine/app/values.h"
#include "game/core/engine_names.h"
#include "game/core/form_ids.h"
#include "game/sdk/sdk_component.h"

#include <algorithm>

namespace game {

bool LobbyEntry::IsAvailable() const
{
    // CanShow comes last and is only called if the other conditions hold, so it may rely on the
    // function being unlocked.
    return (Form == UIFormId::Undefined || The<engine::Forms>().Has(Form)) &&
           (!RequiredFunction || IsUnlocked(*RequiredFunction)) &&
           (!NeedsStore || The<SDKComponent>().GetInpSwitch()) &&
           (!OncePerRunKey || !The<engine::Values>().Get(OncePerRunKey, false)) && (!CanShow || CanShow());
}

void LobbyEntry::Open() const
{
    // Set before the action runs, so IsAvailable already answers false during it.
    if (OncePerRunKey) The<engine::Values>().Set(OncePerRunKey, true);
    if (OnClick)
        OnClick();
    else
        The<engine::Forms>().Open(Form);
}

void LobbyEntries::Add(LobbyEntry entry)
{
    // Entries of equal Order keep the sequence in which they were added. An insertion can move the
    // others, so a pointer from Find must not be kept across Add.
    const auto after = std::upper_bound(m_Entries.begin(), m_Entries.end(), entry,
                                        [](const auto& a, const auto& b) { return a.Order < b.Order; });
    m_Entries.insert(after, std::move(entry));
}

const LobbyEntry* LobbyEntries::Find(LobbySlot slot, UIFormId form) const
{
    const auto found = std::find_if(m_Entries.begin(), m_Entries.end(), [&](const LobbyEntry& entry) {
        return entry.Slot == slot && entry.Form == form;
    });
    return found == m_Entries.end() ? nullptr : &*found;
}

std::vector<LobbyEntry> LobbyEntries::AvailableEntries(LobbySlot slot) const
{
    std::vector<LobbyEntry> open;
    std::copy_if(m_Entries.begin(), m_Entries.end(), std::back_inserter(open),
                 [&](const LobbyEntry& entry) { return entry.Slot == slot && entry.IsAvailable(); });
    return open;
}

}
