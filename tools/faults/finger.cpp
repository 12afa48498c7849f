/*
 * Lets simulated players press random buttons and looks for buttons that answer with neither a
 * visible change nor a sound. Finger divides the presses among 24 players and adds up their
 * records by button name. For each player, PressOn starts a game, lets a Presser work until enough
 * presses are counted, and sends one record per button name, then a last one with an empty path
 * that tells whether a battle could still be started. Presser hashes what the open forms show
 * before a press and compares that with each frame after it.
 */
#include "faults/finger.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/base/calendar.h"
#include "engine/gui/gui.h"
#include "engine/gui/package.h"
#include "engine/input/input.h"
#include "game/core/form_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/dev/press.h"
#include "game/dev/sample_player.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/run/procedures.h"
#include "players/game.h"
#include "players/runs.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <map>
#include <random>
#include <set>

using namespace game;
using engine::The;
using engine::Vec2;
using engine::Widget;
using EventType = engine::InputEvent::Type;

namespace {

// The value is run % 3: runs 0, 1 and 2 are New, Advanced and Everything, and run 3 is New again.
// Adding a kind means changing that division in PressOn too.
enum class PlayerKind { New, Advanced, Everything };

struct ButtonResult { // result for one button; empty Path: result of the whole run
    // A fixed array instead of a string, so the record holds no pointers and can be copied as
    // plain bytes. PressOn cuts longer names to 119 characters plus the closing zero.
    char Path[120] = {};
    int Times = 0, WithoutReaction = 0;
    bool HasFought = false;
};

// ---- What the player can see

void HashWidget(Widget& widget, size_t& sum)
{
    // Multiplying after each xor makes the order count, so two texts that change places also
    // change the sum.
    const auto add = [&sum](size_t value) { sum = (sum ^ value) * 1099511628211u; };
    // Returns before the children: a change below a hidden widget is nothing the player could see,
    // so it must not pass for a reaction.
    if (!widget.IsVisible()) return add(1);
    const auto kind = widget.GetNode().Kind;
    if (kind == engine::gui::Kind::Text || kind == engine::gui::Kind::Input)
        add(std::hash<std::string>()(widget.Text()));
    // Each flag has its own bit, so no two states look alike: selected and enabled but not grey
    // gives 1 + 4 = 5.
    add(size_t(widget.IsSelected()) + 2 * size_t(widget.IsGrey()) + 4 * size_t(widget.IsEnabled()));
    add(size_t(widget.ChildCount()));
    for (int set = 0; widget.HasPages(set); ++set) add(size_t(widget.PageIndex(set)));
    for (int i = 0; i < widget.ChildCount(); ++i) HashWidget(widget.Child(i), sum);
}

size_t HashScreen()
{
    size_t sum = 0;
    for (const engine::Form* form : The<engine::Forms>().OpenedForms()) {
        // The order of the forms counts as well: ids 2 and 3 alone give 2 * 31 + 3 = 65, the other
        // way round 3 * 31 + 2 = 95.
        sum = sum * 31 + size_t(form->Id());
        if (form->RootWidget() && form->RootWidget()->IsShown()) HashWidget(*form->RootWidget(), sum);
    }
    return sum;
}

// ---- Random presses

class Presser {
public:
    Presser(Game& game, unsigned seed) : m_Game(game), m_Random(seed) {}

    // Does one random thing. Only a press that gets as far as the reaction check is counted;
    // typing, dragging, keys, taps beside buttons and leaving a battle are not, so PressOn calls
    // this more often than the number of presses it wants.
    void Press()
    {
        // The first 12 calls in a battle act at random, and from the 13th on each call only tries
        // to leave. Outside a battle the count starts again at 0.
        if (engine::TheApp().Procedures().IsIn<ProcedureBattle>()) {
            if (++m_InBattle > PressesInBattle) return LeaveBattle();
        } else {
            m_InBattle = 0;
        }
        if (The<engine::Gui>().IsTyping()) return Type();
        if (Chance(10)) return Drag();
        if (Chance(3)) return PressKey(engine::KeyCode::Escape); // back key of a phone
        if (m_Random() % 500 == 0) return SkipToNextDay();
        // A random position favours large buttons, while AnyButton gives small ones the same
        // chance.
        engine::Ref<Widget> button = Chance(50) ? ButtonAt(Anywhere()) : AnyButton();
        if (!button) {
            Tap(Anywhere());
            return Run(10);
        }
        ScrollIntoView(button);
        // Frames have passed while scrolling, so the button may be gone or no longer pressable,
        // although it was when it was chosen.
        if (!button || !CanPress(*button)) return;
        Mute("UISound", false); // switch sounds on: a sound can be the button's only reaction
        const size_t before = HashScreen();
        // The name and mayBeQuiet are taken before the touch, because the press may close the form
        // that holds the button. The reference stays valid, since a std::map does not move its
        // entries.
        ButtonResult& pressed = m_Pressed[ButtonName(*button)];
        // A click may change nothing visible if the button is already selected or a tip is still visible.
        const bool mayBeQuiet = IsChosen(*button) || IsTipShown();
        if (std::getenv("FINGER")) std::fprintf(stderr, "%s\n", button->Path().c_str());
        const Vec2 position = The<engine::Gui>().MiddleOf(*button);
        Feed(EventType::TouchDown, position);
        if (Chance(10)) Run(40); // sometimes hold the button
        Feed(EventType::TouchUp, position);
        int frames = 0;
        const int sound = PlayUISound(10101); // ids count up, so they show whether the press has played a sound
        while (frames < MaxReactionFrames && HashScreen() == before) {
            Run(1);
            ++frames;
        }
        ++pressed.Times;
        // If the first call of PlayUISound returned 40, the second returns 41 when nothing else
        // was played and 42 when the press caused one sound. It stands last in the condition, so
        // the extra sound is only played if the screen gave no answer.
        pressed.WithoutReaction += frames == MaxReactionFrames && !mayBeQuiet && PlayUISound(10101) == sound + 1;
        Run(int(m_Random() % 40));
    }
    void ComeBack() // leaves battles, pages and the view of the supply box until the lobby is visible
    {
        const auto isThere = [] {
            // IsLobbyOpen has to come first, as the result of Find is used without a check for
            // null.
            return IsLobbyOpen() && The<engine::Forms>().Find(UIFormId::MenuForm)->RootWidget()->IsShown();
        };
        // The limit of 300 rounds keeps a page that cannot be closed from holding up the run
        // forever. ToNextBattle then shows whether the player can go on.
        for (int i = 0; !isThere() && i < 300; ++i) {
            if (engine::TheApp().Procedures().IsIn<ProcedureBattle>()) {
                LeaveBattle();
            } else {
                PressKey(engine::KeyCode::Escape);
                Run(20);
            }
        }
        while (CloseFormOverLobby()) Run(5);
    }
    const std::map<std::string, ButtonResult>& All() const { return m_Pressed; }
    int Count() const
    {
        int count = 0;
        for (const auto& [path, pressed] : m_Pressed) count += pressed.Times;
        return count;
    }

private:
    static constexpr int MaxReactionFrames = 45; // frames within which a press must change something
    static constexpr int PressesInBattle = 12;

    static bool IsChosen(const Widget& button)
    {
        const auto is = [&button](engine::NameOrIndex pages, int page) {
            return button.HasPages(pages) && button.PageIndex(pages) == page;
        };
        return button.IsSelected() || is(0, 2) || is("select", 1);
    }
    static bool IsTipShown()
    {
        const engine::Form* tips = The<engine::Forms>().Find(UIFormId::TipsForm);
        return tips && tips->RootWidget()->At("inexactEnunciation").IsVisible();
    }
    // Scrolls the button into view and waits until it has stopped: a touch on a moving list would only stop the list.
    static void ScrollIntoView(const engine::Ref<Widget>& button)
    {
        // At 60 frames per second this is 3 seconds.
        constexpr int Longest = 180; // maximum number of frames to wait; some elements never stop moving
        Vec2 before{-1, -1};
        for (int i = 0; button && i < Longest; ++i) {
            const Vec2 now = The<engine::Gui>().MiddleOf(*button);
            // The button counts as still when two frames in a row give the same position. The
            // start value of -1, -1 lets at least one frame pass for a button inside the window.
            if (now == before && !The<engine::Gui>().IsNew(*button)) return;
            before = now;
            Run(1);
        }
    }
    bool Chance(unsigned percent) { return m_Random() % 100 < percent; }
    Vec2 Anywhere()
    {
        const Vec2 window = engine::TheApp().WindowSize();
        return {float(m_Random() % unsigned(window.X)), float(m_Random() % unsigned(window.Y))};
    }
    static std::string Open()
    {
        std::string open;
        for (const engine::Form* form : The<engine::Forms>().OpenedForms()) open += " " + form->Name();
        return open;
    }
    static void Run(int frames)
    {
        for (int i = 0; i < frames; ++i) {
            if (!engine::TheApp().Frame(1 / 60.f)) engine::Fail("the game has ended");
        }
    }
    static void Feed(EventType what, Vec2 position)
    {
        The<engine::Input>().Feed({.Kind = what, .Position = position});
    }
    static void Tap(Vec2 position)
    {
        Feed(EventType::TouchDown, position);
        Feed(EventType::TouchUp, position);
    }
    static void PressKey(engine::KeyCode key)
    {
        for (const EventType what : {EventType::KeyDown, EventType::KeyUp})
            The<engine::Input>().Feed({.Kind = what, .Key = key});
        Run(10);
    }
    void Type()
    {
        static constexpr const char* texts[] = {"7", "Émile", "\xE4\xB8\x87", "[b]", "1021"};
        The<engine::Input>().Feed({.Kind = EventType::Text, .Text = texts[m_Random() % std::size(texts)]});
        Run(1);
        // Ends with Enter in 70 of 100 cases. While a field is being edited, Press comes here each
        // time and does nothing else.
        PressKey(Chance(30) ? engine::KeyCode::Backspace : engine::KeyCode::Enter);
    }
    static void SkipToNextDay() // sets the clock to the next day while the game is running
    {
        auto& calendar = The<engine::Calendar>();
        calendar.Set(calendar.Now() + engine::TimeSpan::Hours(24));
        // One and a half seconds in which the open pages can react to the new date.
        Run(90);
    }
    void Drag()
    {
        Vec2 position = Anywhere();
        Feed(EventType::TouchDown, position);
        const float by = Chance(50) ? 40 : -40;
        const Vec2 step = Chance(70) ? Vec2{0, by} : Vec2{by, 0};
        // Ten moves of 40 make a way of 400, up or down in 70 of 100 cases, otherwise sideways.
        // The frame before each move lets the game see a movement instead of one jump.
        for (int i = 0; i < 10; ++i) {
            Run(1);
            Feed(EventType::TouchMove, position = position + step);
        }
        Feed(EventType::TouchUp, position);
        Run(10);
    }
    // Returns a name for the button that is the same in all cells of a list and for all heroes.
    static std::string ButtonName(const Widget& button)
    {
        std::string path = button.Path();
        std::replace_if(
            path.begin(), path.end(), [](char c) { return std::isdigit(uint8_t(c)); }, '#');
        // Shortens each run of # to a single one, so that cells 7 and 12 both end up as # and
        // share one record.
        for (size_t at; (at = path.find("##")) != path.npos;) path.erase(at, 1);
        return path;
    }
    static Widget* ButtonAt(Vec2 position)
    {
        Widget* widget = The<engine::Gui>().WidgetAt(position);
        while (widget && widget->GetNode().Kind != engine::gui::Kind::Button) widget = widget->Parent();
        // The touch may hit a text or picture inside the button, so the loop above climbs to the
        // nearest button. Null if there is none or it cannot be pressed.
        return widget && widget->IsEnabled() && CanPress(*widget) ? widget : nullptr;
    }
    static void Collect(Widget& widget, std::vector<Widget*>& buttons)
    {
        if (!widget.IsVisible()) return;
        // A disabled button is left out, but its children are still searched.
        if (widget.GetNode().Kind == engine::gui::Kind::Button && widget.IsEnabled()) buttons.push_back(&widget);
        for (int i = 0; i < widget.ChildCount(); ++i) Collect(widget.Child(i), buttons);
    }
    Widget* AnyButton()
    {
        std::vector<Widget*> buttons;
        for (const engine::Form* form : The<engine::Forms>().OpenedForms()) {
            if (form->RootWidget() && form->RootWidget()->IsShown()) Collect(*form->RootWidget(), buttons);
        }
        // After shuffling, the first button that can be pressed is a fair choice among all that
        // can, and CanPress need not be called for the rest.
        std::shuffle(buttons.begin(), buttons.end(), m_Random);
        const auto found = std::find_if(buttons.begin(), buttons.end(), [](Widget* one) { return CanPress(*one); });
        return found == buttons.end() ? nullptr : *found;
    }
    // Takes one step per call: Escape if none of the three pages is open, otherwise a press on the
    // page's button. Leaving a battle therefore takes several calls.
    void LeaveBattle()
    {
        Widget* giveUp = nullptr;
        for (const auto& [form, button] : {std::pair{UIFormId::PauseForm, "window.botton_pause_GiveUp"},
                                           {UIFormId::TrialLandPauseForm, "panel.giveUp"},
                                           {UIFormId::CommonConfirmTipsForm, "window.btnConfirm"}}) {
            const engine::Form* pause = The<engine::Forms>().Find(form);
            // A later entry replaces an earlier one, so the question for confirmation wins over
            // the pause page it belongs to.
            if (pause) giveUp = &pause->RootWidget()->At(button);
        }
        if (!giveUp) PressKey(engine::KeyCode::Escape);
        if (giveUp && CanPress(*giveUp)) {
            Feed(EventType::TouchUp, {}); // release the finger that steers the team
            Run(1);
            PressWidget(*giveUp);
            Run(3);
        }
        m_Game.Frames(60); // wait until the page can be closed
        // Press has already counted this call, so attempts from there compare 13, 15, 17 and so
        // on, and the 301st fails with 613 > 612.
        if (m_InBattle++ > PressesInBattle + 600) engine::Fail("the battle cannot be left; open forms:{0}", Open());
    }

    Game& m_Game;
    std::mt19937 m_Random;
    std::map<std::string, ButtonResult> m_Pressed;
    int m_InBattle = 0; // number of presses in the current battle
};

// ---- The three players

void GiveEverything()
{
    auto& chapters = The<ChapterManager>();
    for (const DRChapterStage* stage : GetDRChapterStageList()) {
        // The last stage stays unfinished, so that this player still has a battle left to begin at
        // the end.
        if (stage != GetDRChapterStageList().back()) chapters.StagePass(stage->Id);
    }
    for (const DRItem* item : engine::Rows<DRItem>().All()) {
        // Experience of the player is not added as an item but through AddPlayerExp below.
        if (item->Id != int(ItemIdEnum::PLAYER_EXP)) The<ItemManager>().AddItem(item->Id, 100000, "balance");
    }
    The<PlayerManager>().AddPlayerExp(1000000);
    for (const int hero : The<NewRoleManager>().GetAllRoleId()) UnlockHero(hero);
}

void PressOn(int run, int presses, const std::function<void(const ButtonResult&)>& send)
{
    const auto kind = PlayerKind(run % 3);
    // Declared before the game, so the folder outlives it and also keeps the saves across the
    // restart.
    const engine::TemporaryFolder saves;
    if (kind == PlayerKind::Advanced) WriteSamplePlayer("content/samples/player", saves.Path);
    ButtonResult end;
    try {
        const auto start = [&] { // starts a game that can show pictures, so that adverts are available
            auto game = std::make_unique<Game>(uint64_t(run) + 1, false,
                                               Habits{.NeverTrains = true, .TakesPictures = true}, saves.Path);
            game->WaitForLobby();
            return game;
        };
        auto game = start();
        if (kind == PlayerKind::Everything) {
            GiveEverything();
            // The old game must be gone before start runs. Assigning directly would create the
            // second game while the first still exists and uses the same saves.
            game = nullptr;
            game = start(); // restart, so that the lobby shows the map of the last chapter
        }
        Presser finger(*game, unsigned(run) + 1);
        while (finger.Count() < presses) finger.Press();
        for (const auto& [path, pressed] : finger.All()) {
            ButtonResult button = pressed;
            std::snprintf(button.Path, sizeof button.Path, "%s", path.c_str());
            send(button);
        }
        finger.ComeBack();
        end.HasFought = game->ToNextBattle() != 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "player %d: %s\n", run, error.what());
    }
    // Also sent after an error, then with HasFought still false, so Finger counts this player as
    // one who could not begin a battle.
    send(end);
}

}

bool Finger(int presses)
{
    constexpr int Players = 24;
    std::vector<ButtonResult> records;
    const bool hasSucceeded = PlayRuns<ButtonResult>(Players, records, [=](int run, const auto& send) {
        // Rounds up, so that at least the requested number is reached: 10000 presses become 417
        // for each player, 10008 in all.
        PressOn(FirstPlayerNumber() + run, (presses + Players - 1) / Players, send);
    });
    std::map<std::string, ButtonResult> buttons;
    int fought = 0, all = 0, dumb = 0;
    for (const ButtonResult& record : records) {
        if (!record.Path[0]) {
            fought += record.HasFought;
            continue;
        }
        ButtonResult& button = buttons[record.Path];
        button.Times += record.Times;
        button.WithoutReaction += record.WithoutReaction;
        all += record.Times;
    }
    for (const auto& [path, button] : buttons) {
        // Single misses are tolerated; a button is reported from a quarter of its presses on. 2 of
        // 10 gives 8 < 10 and passes, 3 of 10 gives 12 and is listed.
        if (button.WithoutReaction == 0 || button.WithoutReaction * 4 < button.Times) continue;
        ++dumb;
        std::printf("%-80s no reaction to %d of %d presses\n", path.c_str(), button.WithoutReaction, button.Times);
    }
    std::printf(
        "%d presses of %zu buttons, %d of them without reaction; %d of %d players could begin a battle at the end\n",
        all, buttons.size(), dumb, fought, Players);
    return hasSucceeded && dumb == 0 && fought == Players;
}
