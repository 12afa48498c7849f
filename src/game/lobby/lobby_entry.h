#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

enum class Function;
enum class UIFormId;

enum class LobbySlot {
    Tab, // in the bar at the bottom; only the lobby itself adds such entries
    Left,
    Right,          // Left, Right: columns of buttons over the map; the last button stays visible in a folded column
    BesideStart,    // beside the gold button; Order 0: left, 1: right
    OpensWithLobby, // opens automatically with the lobby
    AfterBattle     // offers that can open after a battle, if WillOpenForms of the stage names them
};

// A feature's button or page in the lobby. The feature adds its entries in Subscribe; the lobby shows and opens them:
//     The<LobbyEntries>().Add({.Slot = LobbySlot::Right, .Order = 4, .Form = UIFormId::TaskFrom,
//                              .RequiredFunction = Function::Task, .Picture = "main_Icon_renwu",
//                              .RedDot = RedDots::Tasks});
// When the result of `CanShow` changes, the feature fires UpdateMenuUnlock.
struct LobbyEntry {
    LobbySlot Slot = LobbySlot::Tab;
    int Order = 0;
    UIFormId Form{};
    std::optional<Function> RequiredFunction = {};
    bool NeedsStore = false; // only visible while the shop is enabled
    std::string Picture = {}, TextKey = {};
    std::function<std::string()> Title = {}; // replaces TextKey; called once per second, for example for a countdown
    std::function<float()> Progress = {};    // fill of the progress bar below the button, 0–1; empty: no bar
    int RedDot = 0, Sound = 40012;
    bool AlwaysShines = false;
    bool OpensBehindMask = false;         // a mask covers the lobby while the page opens
    std::function<bool()> IsShining = {}; // true: the button shines; called once per second
    // ProcedureData key, set after the page has opened; null: it can open again
    const char* OncePerRunKey = nullptr;
    std::function<bool()> CanShow = {}; // further conditions for showing the entry
    std::function<void()> OnClick = {}; // called when the entry is clicked; empty: a click opens Form
    // Only for entries that open automatically
    bool WaitsForGuide = true; // true: the entry's page does not open while the guide has a step to show
    // ids of guide steps, completed when the function unlocks and when the page was seen
    int UnlockStep = 0, SeenStep = 0;

    bool IsAvailable() const; // true: the form exists, the feature is unlocked and all other conditions are met
    void Open() const;
};

class LobbyEntries {
public:
    void Add(LobbyEntry entry);
    std::vector<LobbyEntry> AvailableEntries(LobbySlot slot) const; // sorted by Order
    const LobbyEntry* Find(LobbySlot slot, UIFormId form) const;    // also locked entries; null: not found
    const std::vector<LobbyEntry>& All() const { return m_Entries; }

private:
    std::vector<LobbyEntry> m_Entries;
};

}
