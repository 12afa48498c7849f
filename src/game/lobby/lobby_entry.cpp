#include "game/lobby/lobby_entry.h"
#include "game/meta/function_unlock.h"

#include "engine/app/forms.h"
#include "engine/app/values.h"
#include "game/core/engine_names.h"
#include "game/core/form_ids.h"
#include "game/sdk/sdk_component.h"

#include <algorithm>

namespace game {

bool LobbyEntry::IsOpen() const
{
    return (Form == UIFormId::Undefined || The<engine::Forms>().Has(Form)) && (!Needs || Unlocked(*Needs)) &&
           (!NeedsStore || The<SDKComponent>().GetInpSwitch()) &&
           (!OnceARun || !The<engine::Values>().Get(OnceARun, false)) && (!CanShow || CanShow());
}

void LobbyEntry::Go() const
{
    if (OnceARun) The<engine::Values>().Set(OnceARun, true);
    if (Click)
        Click();
    else
        The<engine::Forms>().Open(Form);
}

void LobbyEntries::Add(LobbyEntry entry)
{
    const auto after = std::upper_bound(m_Entries.begin(), m_Entries.end(), entry,
                                        [](const auto& a, const auto& b) { return a.Order < b.Order; });
    m_Entries.insert(after, std::move(entry));
}

const LobbyEntry* LobbyEntries::Find(LobbyPlace place, UIFormId form) const
{
    const auto found = std::find_if(m_Entries.begin(), m_Entries.end(), [&](const LobbyEntry& entry) {
        return entry.Place == place && entry.Form == form;
    });
    return found == m_Entries.end() ? nullptr : &*found;
}

std::vector<LobbyEntry> LobbyEntries::Open(LobbyPlace place) const
{
    std::vector<LobbyEntry> open;
    std::copy_if(m_Entries.begin(), m_Entries.end(), std::back_inserter(open),
                 [&](const LobbyEntry& entry) { return entry.Place == place && entry.IsOpen(); });
    return open;
}

}
