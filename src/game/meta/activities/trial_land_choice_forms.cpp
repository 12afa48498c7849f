/*
 * Runs two choices: a talent from a random offer, and a group of enemies. On the talent page, a
 * picked card moves to a confirmation panel, from which the talent is added once or twice.
 * Redrawing the offer and doubling the talent cost diamonds or an advert, depending on the sign of
 * the price. The number of redraws selects the current price, and a flag blocks further purchases
 * while an advert runs. Both pages can carry a callback, which runs when the talent page closes or
 * after an enemy group is picked.
 */
#include "game/meta/activities/trial_land_choice_forms.h"

#include "engine/app/texts.h"
#include "engine/gui/tweens.h"
#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/meta/activities/role_talent_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/save/views/pictures.h"
#include "game/ui/advert_button.h"

namespace game {

using engine::Text;

// ---- A talent on offer

void TalentCard::Bind()
{
    // Reads m_Card at the time of the click, so this one binding serves whichever card Show has
    // set last.
    BindClick("", [this] {
        if (OnPick) OnPick(m_Card);
    });
}

void TalentCard::Show(const VOTalentSelectCardInfo& card)
{
    m_Card = card;
    const std::string id = std::to_string(card.TalentId);
    Root().SetPage(card.TalentQuality);
    At("name").SetText(Text("text_name_talent_" + id));
    At("content").SetText(Text("text_des_talent_" + id, card.TalentAddition));
    At("icon").SetPicture(Pictures::Address("Icon_Talent/talent_", card.TalentIconId));
    // The order matters, because the values are used as page numbers of the role widget.
    enum { OneHero, WholeTeam, RandomHero };
    At("role").SetPage(card.TalentRoleId == TalentRole::Team         ? WholeTeam
                       : card.TalentRoleId == TalentRole::RandomHero ? RandomHero
                                                                     : OneHero);
    // Only ids above RandomHero stand for a particular hero with an icon.
    if (card.TalentRoleId > TalentRole::RandomHero)
        At("role.icon.icon").SetPicture(Pictures::RoleIcon(card.TalentRoleId));
}

// ---- Choice of a talent

void TrialLandBuffSelectForm::Bind()
{
    BindClick("main.changeBtn", UISounds::Click, [this] { ChangeBtn(); });
    BindClick("confirmPanel.confirmBtn", UISounds::Click, [this] { ReceiveTalent(1); });
    BindClick("confirmPanel.doubleBtn", UISounds::Click, [this] { DoubleReceiveTalent(); });
    RefreshOn<AdsLoadedRefreshEvent>();
}

// Resets what an earlier opening may have left. The redraw count must be 0 before DrawTalents,
// which passes it on to the draw.
void TrialLandBuffSelectForm::OnOpened()
{
    m_RefreshNumber = 0;
    m_CanClick = true;
    At("confirmPanel").SetVisible(false);
    DrawTalents();
}

// Runs on closing whether or not a talent was taken, also when DrawTalents closes the page for
// lack of an offer. The callback is copied first and may be empty.
void TrialLandBuffSelectForm::OnClosed()
{
    const auto* data = Data<std::function<void()>>();
    if (const auto then = data ? *data : nullptr) then();
}

// Chooses three random talents to offer. Each time the player redraws the offer, one more of them is certainly rare.
void TrialLandBuffSelectForm::DrawTalents()
{
    const auto offer = The<TrialLandManager>().ExtractTalentInfo(3, m_RefreshNumber);
    if (!offer || offer->TalentList.empty()) return Close();
    // Kept as a whole, because the buttons later read the prices for redrawing and doubling from
    // the same offer.
    m_ViewData = *offer;
    Invalidate();
}

// Shows the price on the button. 0: free; below 0: an advert; above 0: diamonds.
static void ShowPrice(Widget& button, int price)
{
    const bool isRich = price > 0 && The<ItemManager>().IsEnoughItem(ItemIdEnum::Diamond, price);
    enum { Free, ForAdvert, ForDiamonds, TooExpensive };
    // The enum's values are the button's pages. A price of 20 gives page 2 for a player with 50
    // diamonds and page 3 for one with 10; a price of −1 gives page 1.
    button.SetPage(price == 0 ? Free : price < 0 ? ForAdvert : isRich ? ForDiamonds : TooExpensive);
    ShowAdvertState(button, price < 0);
}

void TrialLandBuffSelectForm::Refresh()
{
    const auto& prices = m_ViewData.RefreshRule;
    // The list has one price for each redraw. With 0, −1 and 20, the first redraw is free, the
    // second needs an advert, the third costs 20 diamonds, and then the button disappears.
    const bool canRedraw = size_t(m_RefreshNumber) < prices.size();
    At("main.changeBtn").SetVisible(canRedraw);
    At("main.tip").SetVisible(canRedraw);
    if (canRedraw) {
        const int price = prices[size_t(m_RefreshNumber)];
        ShowPrice(At("main.changeBtn"), price);
        At("main.changeBtn.diamond").SetText(std::to_string(price));
    }
    FillList("main.itemCom", m_ViewData.TalentList,
             [&](Widget& cell, const VOTalentSelectCardInfo& talent, int index) {
                 cell.SetName("item_" + std::to_string(index));
                 auto& card = ViewOf<TalentCard>(cell);
                 // Keeps a reference to the cell, because SelectTalent lets the enlarged card
                 // start from the cell's position.
                 card.OnPick = [this, from = Ref(&cell)](const auto& picked) { SelectTalent(picked, *from); };
                 card.Show(talent);
             });
}

void TrialLandBuffSelectForm::ChangeBtn()
{
    // Repeats the limit from Refresh, since the price is read by this index in the next step.
    if (!m_CanClick || size_t(m_RefreshNumber) >= m_ViewData.RefreshRule.size()) return;
    const int price = m_ViewData.RefreshRule[size_t(m_RefreshNumber)];
    const auto redraw = [this] {
        // Counts first, so that DrawTalents draws with the new number and Refresh shows the next
        // price.
        ++m_RefreshNumber;
        At("main.changeBtn").IgnoreDoubleTap(); // it replaces other talents, often for another price
        At("confirmPanel").SetVisible(false);   // hide the chosen talent, because the offer changes
        At("main").Play("refresh");
        DrawTalents();
    };
    if (price == 0) return redraw();
    if (price > 0) {
        if (!The<ItemManager>().IsEnoughItem(ItemIdEnum::Diamond, price))
            return CommonUtility::FlyUIText(Text("text_shop_1_insufficient"));
        redraw();
        // Charges the price read before the redraw; by now m_RefreshNumber already points to the
        // next price.
        return void(The<ItemManager>().RemoveItem(ItemIdEnum::Diamond, price, "天赋双倍领取"));
    }
    m_CanClick = false; // until the advert has ended or failed
    // Checks the limit again for WatchAdvert, reading the members when it is called and not when
    // the button was clicked.
    const auto canRedraw = [this] { return size_t(m_RefreshNumber) < m_ViewData.RefreshRule.size(); };
    WatchAdvert("选择天赋界面-刷新按钮", canRedraw, [this, redraw, page = Ref<engine::Form>(this)](Outcome outcome) {
        // The page can be closed or gone when the advert ends, so this test must come before any
        // use of its members.
        if (!page || !page->IsOpen()) return;
        m_CanClick = true;
        // After any other outcome the offer and the count stay as they are, and the player can try
        // again at the same step.
        if (outcome == Outcome::Done) redraw();
    });
}

void TrialLandBuffSelectForm::SelectTalent(const VOTalentSelectCardInfo& card, const Widget& from)
{
    PlayUISound(UISounds::Click);
    // This id is what ReceiveTalent adds later; the panel only displays the card.
    m_SelectTalent = card.TalentId;
    Widget& panel = At("confirmPanel");
    panel.SetVisible(true);
    panel.SetPage("double", card.Double);
    const int price = m_ViewData.DoubleRule;
    // Doubling is never free: a price of 0 becomes −1, so that the button offers an advert and not
    // the free page. DoubleReceiveTalent draws the same line, with diamonds only above 0.
    ShowPrice(panel.At("doubleBtn"), price < 1 ? -1 : price);
    panel.At("doubleBtn.number").SetText(std::to_string(price));
    Widget& shown = panel.At("confirmItem");
    ViewOf<TalentCard>(shown).Show(card);
    // A flight still running from an earlier pick would keep moving the card while it is placed
    // anew.
    m_Flight.Kill();
    shown.SetX(0);
    shown.SetY(0);
    // Measured after the card is back at its resting place, so the result is the offset from
    // there. A list card 120 to the left gives −120, and the flight then runs from −120 to 0.
    const engine::Vec2 start = from.PointIn(shown);
    shown.SetX(start.X);
    shown.SetY(start.Y);
    m_Flight = engine::MoveTo(m_Scope, shown, {}, 0.3f); // starts at the card's position in the list
    panel.Play("show");
}

void TrialLandBuffSelectForm::ReceiveTalent(int times)
{
    // Doubling means adding the same talent twice. The talents are added before Close, so the
    // callback in OnClosed already finds them.
    for (int i = 0; i < times; ++i) The<RoleTalentManager>().AddTalent(m_SelectTalent);
    Close();
}

void TrialLandBuffSelectForm::DoubleReceiveTalent()
{
    if (!m_CanClick) return;
    const int price = m_ViewData.DoubleRule;
    if (price > 0) {
        if (!The<ItemManager>().IsEnoughItem(ItemIdEnum::Diamond, price))
            return CommonUtility::FlyUIText(Text("text_shop_1_insufficient"));
        // Lives until the function returns, so the two talents, the tower's save and the payment
        // all fall within one transaction. Moving the payment out would let one be stored without
        // the other.
        const DBService::Transaction purchase;
        ReceiveTalent(2);
        The<TrialLandManager>().UpdateTalentAndRoleInfo();
        The<TrialLandManager>().Save();
        return void(The<ItemManager>().RemoveItem(ItemIdEnum::Diamond, price, "天赋双倍领取"));
    }
    m_CanClick = false;
    WatchAdvert(
        "双倍领取天赋", [this] { return m_SelectTalent > 0; },
        [this, page = Ref<engine::Form>(this)](Outcome outcome) {
            if (!page || !page->IsOpen()) return;
            m_CanClick = true;
            // An advert that never started leaves the panel open for another try. One that started
            // but did not finish still gives the talent once, and a finished one gives it twice.
            if (outcome != Outcome::NotStarted) ReceiveTalent(outcome == Outcome::Done ? 2 : 1);
        });
}

// ---- Choice of enemies

void TrialLandMonsterSelectItemCom::Show(const VOTrialLandMonsterSelectInfo& group)
{
    // A copy, so that shortening it leaves the group intact: of four kinds the cell shows two, but
    // the group passed to OnPick has all four.
    auto kinds = group.Monsters;
    if (kinds.size() > 2) kinds.erase(kinds.begin() + 2, kinds.end()); // the cell has space for two kinds of enemies
    Root().SetPage(group.MonsterDifficulty != 0);
    FillList("monsters", kinds, [](Widget& cell, const VOTrialLandMonsterInfo& monster) {
        cell.At("icon").SetPicture(Pictures::Monster(monster.MonsterId));
        cell.At("number").SetText("×" + std::to_string(monster.MonsterNumber));
    });
    At("rewardNumber").SetText(std::to_string(group.Reward.Num));
    At("attackValue").SetText(std::to_string(group.AttackValue));
    // Captures the group by value, because the click comes long after the reference has ended.
    // OnPick must be set by then, as it is called without a test.
    At("challengeBtn").OnClick([this, group] {
        PlayUISound(UISounds::Click);
        OnPick(group);
    });
}

void TrialLandMonsterSelectForm::OnOpened()
{
    const auto& tower = The<TrialLandManager>();
    // Drawn once for each opening and handed to the cells, so the group that the player picks is
    // the one shown. Drawing again could give other groups.
    auto groups = tower.GetVOTrialLandMonsterSelelctInfo(); // drawn at random
    if (groups.size() > 2) groups.erase(groups.begin() + 2, groups.end());
    At("title").SetValues(tower.GetCurrentLayer());
    At("attack").SetText(std::to_string(The<RoleTalentManager>().GetAttckNumber()));
    FillList("groups", groups, [&](Widget& cell, const VOTrialLandMonsterSelectInfo& group, int index) {
        cell.SetName("monster_" + std::to_string(index));
        auto& item = ViewOf<TrialLandMonsterSelectItemCom>(cell);
        item.OnPick = [this](const auto& picked) { SelectMonster(picked); };
        item.Show(group);
    });
}

void TrialLandMonsterSelectForm::SelectMonster(const VOTrialLandMonsterSelectInfo& group)
{
    const auto* callback = Data<Callback>();
    // Copied before Close, like the group, and called after it, so that whatever the callback
    // opens comes after this page has closed. Without a callback the page only closes.
    const Callback then = callback ? *callback : Callback();
    const VOTrialLandMonsterSelectInfo picked = group; // copied: Close destroys the cells
    Close();
    if (then) then(picked);
}

}
