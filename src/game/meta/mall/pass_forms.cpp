/*
 * Fills the battle pass pages and turns their clicks into calls to BattlePassManager.
 * PassFormBase::Refresh reads the pass of m_Type anew, draws its steps as PassStep cells and gives
 * each cell a handler that leads to Take. Success events from the manager come back through the
 * handlers in Bind, which ask for another refresh and let the derived form play its animations.
 * BattlePassForm adds tabs that only change m_Type, so that they share this path, and puts a
 * preview popup between the Buy button and the purchase. m_ScrollToReward is a request for a
 * single scroll, set on opening or on a tab change.
 */
#include "game/meta/mall/pass_forms.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/items.h"
#include "game/core/red_dots.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_utility.h"
#include "game/ui/number_text.h"

namespace game {

constexpr UISoundId BuyPassSound = 131002;
constexpr UISoundId ClosePassOfferSound = 131003;

namespace {

using enum VOBattlePassRewardInfo::State;

BattlePassManager& Passes() { return The<BattlePassManager>(); }

struct Tab {
    const char* Button;
    PassType Type;
    Function RequiredFunction;
    int RedDot;
};
// The order matters: when no pass was requested, BattlePassForm::OnOpened takes the first unlocked
// entry.
constexpr Tab PassTabs[] = {
    {"UpgradeStarBtn", PassType::Star, Function::BattlePassStar, RedDots::StarPass},
    {"BreakBtn", PassType::Breakthrough, Function::BattlePassBreakThrough, RedDots::BreakthroughPass},
    {"SkillBreakBtn", PassType::Skill, Function::BattlePassSkill, RedDots::SkillPass}};

// Adds `more` to `all` and merges entries of the same item.
void AddMerged(std::vector<VOUIItemInfo>& all, const std::vector<VOUIItemInfo>& more)
{
    // The total keeps the order in which items first appear. For example, 5 and then 3 of the same
    // item become one entry of 8. ID and Type must both match.
    for (const VOUIItemInfo& reward : more) {
        const auto same = std::find_if(all.begin(), all.end(), [&reward](const VOUIItemInfo& one) {
            return one.ID == reward.ID && one.Type == reward.Type;
        });
        if (same == all.end())
            all.push_back(reward);
        else
            same->SetNumber(same->Number + reward.Number);
    }
}

// A step of a battle pass: the battle stage that unlocks it, the free rewards and the paid rewards.
class PassStep : public View {
public:
    using View::View;
    // Set again whenever the list is filled, so a click acts on the step that the cell shows now.
    Handler OnTake;

    // `isReached`: the progress line before this step is filled; `isNextReached`: also the line after it.
    void Show(const VOBattlePassRewardInfo& step, bool isBought, bool isReached, bool isNextReached)
    {
        // True when the player took the free reward first and bought the pass later: the paid
        // reward still waits.
        const bool hasPaidReward = step.Statu == NormalTaken && isBought;
        enum { NotReached, Ready, NeedsPass, Done };
        enum { NothingTaken, FreeTaken, BothTaken };
        // The enum values are page numbers, so their order must match the pages of the control. A
        // step with only its free reward taken is Ready with the pass and NeedsPass without it.
        // Done is left for a bought pass with both rewards taken.
        Root().SetPage("state", step.Statu == Open || hasPaidReward ? Ready
                                : step.Statu == Locked              ? NotReached
                                : isBought                          ? Done
                                                                    : NeedsPass);
        Root().SetPage("taken", step.Statu == AllTaken      ? BothTaken
                                : step.Statu == NormalTaken ? FreeTaken
                                                            : NothingTaken);
        Root().SetPage("vip", isBought);
        Root().SetPage("hard", step.IsHard);
        // The sum of two bools gives the page: 0 for no filled line, 1 for the line before the
        // step only, 2 for both lines.
        Root().SetPage("way", isReached + isNextReached);
        At("stage").SetText(step.Stage);
        At("number").SetText(step.StageTitle);
        FillList<PropItem>("normal", step.NormalReward);
        FillList<PropItem>("better", step.VipReward);
    }
    // Animates only the rewards that this collection granted, as the two flags of the event tell.
    void Fly(const DBBattlePassCollectRewardEvent& taken)
    {
        if (taken.Normal) FlyItems("normal");
        if (taken.Vip) FlyItems("better");
    }

private:
    void Bind() override
    {
        BindClick("collectBtn", [this] {
            At("collectBtn").IgnoreDoubleTap(); // after the free reward, it offers the pass
            OnTake();
        });
    }
};

}

// ---- Common to all battle passes

void PassFormBase::Bind()
{
    // Reads the click sounds from m_Sounds, so a derived form must set them before it calls this
    // method. The handlers read m_Type at the time of the click and therefore follow a change of
    // tab.
    BindCloseButton("closeBtn", m_Sounds.Close);
    BindClick("buyBtn", m_Sounds.Buy, [this] { OnBuyClick(); });
    BindClick("freeGift", m_Sounds.Gift, [this] { Passes().CollectFreeGift(m_Type); });
    OnSuccess<DBBattlePassCollectRewardEvent>([this](const auto& event) { OnRewardTaken(event); });
    OnSuccess<DBBattlePassBuyEvent>([this](const auto&) {
        Invalidate();
        OnBought();
    });
}

void PassFormBase::Refresh()
{
    // The currency is drawn before the check of the pass, so it stays current even if the manager
    // returns no pass.
    const auto& items = The<ItemManager>();
    At("top.money").SetText(UIExtension::GetString(float(items.GetItemNum(int(ItemIdEnum::Bill))), 0));
    At("top.diamond").SetText(std::to_string(items.GetItemNum(int(ItemIdEnum::Diamond))));
    const auto pass = Passes().GetVOBattlePassInfo(m_Type);
    if (!pass) return;
    Root().SetPage("isBuy", pass->BuyVip);
    At("buyBtn.title").SetText(pass->Price);
    At("freeGift").SetPage("open", !Passes().HasFreeGift(m_Type));
    const auto& steps = pass->Reward;
    // Searches from the end for the last step that is not locked. With 5 steps of which the first
    // 3 are unlocked, `last` is 2 places after rbegin, so `reached` is 5 - 2 = 3. If all are
    // locked, `last` equals rend and `reached` is 0.
    const auto last =
        std::find_if(steps.rbegin(), steps.rend(), [](const auto& step) { return step.Statu != Locked; });
    const auto reached = steps.rend() - last; // number of unlocked steps; the progress line ends there
    FillList("rewardList", steps, [&](Widget& cell, const VOBattlePassRewardInfo& step, int index) {
        auto& shown = ViewOf<PassStep>(cell);
        // Holds a copy of the step, because the handler runs on a later click, when the reference
        // `step` no longer exists.
        shown.OnTake = [this, step] { Take(step); };
        // With `reached` = 3, the cell at index 1 gets true and true, index 2 gets true and false,
        // and index 3 gets false twice. The progress line thus ends at the third step.
        shown.Show(step, pass->BuyVip, index < reached, index + 1 < reached);
        enum { Between, First, Last };
        cell.SetPage("end", index == 0 ? First : index + 1 == int(steps.size()) ? Last : Between);
    });
    // Clears the request as it reads it, so refreshes after a collected reward leave the list
    // where the player scrolled it. If there was no pass above, the request stays for the next
    // refresh.
    if (!std::exchange(m_ScrollToReward, false)) return;
    const auto ready = std::find_if(steps.begin(), steps.end(), [&](const VOBattlePassRewardInfo& step) {
        return step.Statu == Open || (step.Statu == NormalTaken && pass->BuyVip);
    });
    // Without a reward to collect, the target is the first locked step. A reward at index 4
    // scrolls to 3, and one at index 0 gives -1, which is raised to 0. With all 10 steps done,
    // `next` is 10 and the list scrolls to 9.
    const auto next = ready == steps.end() ? reached : ready - steps.begin();
    // Scrolls to the step before `next`, so that both steps are visible.
    At("rewardList").ScrollTo(std::clamp(int(next) - 1, 0, int(steps.size()) - 1), true);
}

void PassFormBase::Take(const VOBattlePassRewardInfo& step)
{
    PlayUISound(m_Sounds.Take);
    // Once the free reward is taken, only the paid one is left, so without the pass the click
    // becomes an offer to buy.
    if (step.Statu == NormalTaken && !Passes().HasBuy(m_Type)) return OnBuyClick();
    if (step.Statu == Locked) CommonUtility::FlyUIText(engine::Text("text_Warorder_hint"));
    Passes().CollectReward(step.Id);
}

// Redraws at once. BattlePassForm overrides this to give its reward animation time.
void PassFormBase::OnRewardTaken(const DBBattlePassCollectRewardEvent& event) { Invalidate(); }

// ---- Page with three passes

void BattlePassForm::Bind()
{
    // Must come before PassFormBase::Bind, which uses these sounds for its buttons.
    m_Sounds = {.Close = 130007, .Buy = 130002, .Gift = 130001, .Take = 130004};
    PassFormBase::Bind();
    for (const Tab& tab : PassTabs) {
        // Changes only the type and the scroll request. The refresh then reads the chosen pass and
        // draws everything from it.
        BindClick(Format("tabs.{0}", tab.Button), UISounds::Skill, [this, type = tab.Type] {
            m_Type = type;
            m_ScrollToReward = true;
            Invalidate();
        });
        BindRedDot(tab.RedDot, Format("tabs.{0}.redTag.effect", tab.Button));
    }
    BindClick("popup.bg", ClosePassOfferSound, [this] { Root().SetPage("popup", 0); });
    // The purchase itself starts here. The page's own Buy button only opens the popup, through
    // OnBuyClick.
    BindClick("popup.window.buyBtn", BuyPassSound, [this] { Passes().BuyBattlePass(m_Type); });
}

void BattlePassForm::OnOpened()
{
    PassFormBase::OnOpened();
    // The pointer is null if the page was opened without a pass. The value 0 then stands for "not
    // chosen yet" until the end of this method.
    const int* requestedPass = Data<int>();
    m_Type = PassType(requestedPass ? *requestedPass : 0);
    int open = 0;
    for (const Tab& tab : PassTabs) { // without a requested pass, open the first unlocked one
        const bool isOpen = The<FunctionUnlockManager>().IsUnlocked(tab.RequiredFunction);
        open += isOpen;
        At("tabs").At(tab.Button).SetVisible(isOpen);
        // Tests m_Type each time, so the first unlocked tab wins and a requested pass is never
        // replaced.
        if (int(m_Type) == 0 && isOpen) m_Type = tab.Type;
    }
    At("tabs").SetVisible(open > 1); // a single pass needs no tabs
    Root().SetPage("tabs", open > 1);
    // Reached with 0 only if no pass was requested and none is unlocked. Refresh still needs a
    // type to draw.
    if (int(m_Type) == 0) m_Type = PassType::Star;
    Root().SetPage("popup", 0);
    At("unlock").SetVisible(false);
}

void BattlePassForm::Refresh()
{
    PassFormBase::Refresh();
    for (const Tab& tab : PassTabs) At("tabs").At(tab.Button).SetSelected(tab.Type == m_Type);
    At("title").SetText(engine::Text(Format("text_Warorder_{0}", int(m_Type))));
}

// Opens the preview instead of buying. It sums up what the whole pass gives and what the player
// could collect right after the purchase.
void BattlePassForm::OnBuyClick()
{
    const auto pass = Passes().GetVOBattlePassInfo(m_Type);
    if (!pass || pass->BuyVip) return;
    std::vector<VOUIItemInfo> all, now;
    for (const VOBattlePassRewardInfo& step : pass->Reward) {
        AddMerged(all, step.NormalReward);
        AddMerged(all, step.VipReward);
        // An open step adds both its rewards to `now`, a step with its free reward taken adds only
        // the paid one, and a locked step adds nothing. If two steps each give 10 free and 20 paid
        // of one item, one open and one with the free part taken, `now` is 10 + 20 + 20 = 50 and
        // `all` is 60.
        if (step.Statu == Open) AddMerged(now, step.NormalReward);
        if (step.Statu == Open || step.Statu == NormalTaken) AddMerged(now, step.VipReward);
    }
    Root().SetPage("popup", 1);
    FillList<PropItem>("popup.window.totalReward", all);
    FillList<PropItem>("popup.window.currentReward", now);
    At("popup.window").SetPage("isEmpty", now.empty());
    At("popup.window.buyBtn.title").SetText(pass->Price);
}

void BattlePassForm::OnRewardTaken(const DBBattlePassCollectRewardEvent& event)
{
    const auto pass = Passes().GetVOBattlePassInfo(m_Type);
    // Refresh fills the list in the order of pass->Reward, so the index of a step is also the
    // index of its cell.
    for (size_t i = 0; pass && i < pass->Reward.size(); ++i) {
        if (pass->Reward[i].Id == event.BattleId) ViewOf<PassStep>(At("rewardList").Cell(int(i))).Fly(event);
    }
    // Waits a moment, so that the items start to fly before the refresh changes the cells.
    After(0.1f, [this] { Invalidate(); });
}

// Plays the animation that removes the lock from the paid rewards.
void BattlePassForm::OnBought()
{
    // The handler in Bind has already asked for a refresh. This closes the offer and shows the
    // lock layer, which the callback hides when the animation ends.
    Root().SetPage("popup", 0);
    At("unlock").SetVisible(true);
    At("effect").PlayEffect();
    Root().Play("UnlockAni", [this] { At("unlock").SetVisible(false); });
}

}
