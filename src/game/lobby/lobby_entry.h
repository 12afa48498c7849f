#pragma once
#include "game/meta/function_unlock.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

enum class UIFormId;

enum class LobbyPlace {
    Tab, // of the bar below; the lobby owns all five
    Left,
    Right,      // buttons over the map; the last one stays when the column is folded
    Beside,     // the gold button: 0 left of it, 1 right
    Entering,   // opens by itself when the lobby does
    AfterBattle // what a stage's WillOpenForms may offer on the way back
};

// What a feature has in the lobby. It adds its rows in Init, the lobby does the rest:
//     The<LobbyEntries>().Add({.Place = LobbyPlace::Right, .Order = 4, .Form = UIFormId::TaskFrom,
//                              .Needs = Function::Task, .Picture = "main_Icon_renwu", .RedDot = 107});
// Whoever changes what `Shown` says fires UpdateMenuUnlock.
struct LobbyEntry {
    LobbyPlace Place = LobbyPlace::Tab;
    int Order = 0;
    UIFormId Form{};
    std::optional<Function> Needs = {};
    bool NeedsStore = false; // only while things are for sale
    std::string Picture = {}, TextKey = {};
    std::function<std::string()> Title = {}; // in place of TextKey, asked once a second: what is left of an offer
    std::function<float()> Progress = {};    // of the bar below it, where the button has one: 0 to 1
    int RedDot = 0, Sound = 40012;
    bool Sheen = false;
    bool Sweeps = false;              // its page comes out from under the lobby's mask
    std::function<bool()> Calls = {}; // it shines meanwhile; asked once a second too
    const char* OnceARun = nullptr;   // a value of ProcedureData: that it has opened
    std::function<bool()> Shown = {}; // further conditions
    std::function<void()> Click = {}; // none: opens Form
    // Of what opens by itself
    bool WaitsForGuide = true; // comes not while the guide has a step to show
    int Unlocks = 0, Seen = 0; // its steps that end when the function is open, and when the page has been seen

    bool IsOpen() const; // its form exists, its function is unlocked, and all the rest holds
    void Go() const;
};

class LobbyEntries {
public:
    void Add(LobbyEntry entry);
    std::vector<LobbyEntry> Open(LobbyPlace place) const;          // in their order
    const LobbyEntry* Find(LobbyPlace place, UIFormId form) const; // open or not; or none
    const std::vector<LobbyEntry>& All() const { return m_Entries; }

private:
    std::vector<LobbyEntry> m_Entries;
};

}
