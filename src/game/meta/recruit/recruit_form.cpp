/*
 * Lets the player choose a recruiting pool, pay for draws or watch an advert for one, and look up
 * the pool's probabilities. OnOpened loads the open pools first, because Card() and everything
 * built on it index into that list. A click sets m_IsClick and goes to RecruitManager, directly or
 * after a diamond dialog or an advert; the DBRecruitEvent that comes back clears the flag and, on
 * success, redraws the page. A path that ends without a draw has to clear the flag itself, or the
 * buttons stay dead.
 */
#include "game/meta/recruit/recruit_form.h"

#include "engine/app/texts.h"
#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/dialogs.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/recruit/recruit_manager.h"
#include "game/save/views/pictures.h"
#include "game/sdk/reports.h"
#include "game/ui/advert_button.h"
#include "game/ui/number_text.h"

#include <cmath>

namespace game {

constexpr UISoundId RecruitSound = 60000;
constexpr UISoundId OddsSound = 60001;
constexpr UISoundId DrawSound = 60002;
constexpr UISoundId CloseOddsSound = 60101;

using engine::Text;

// ---- Pools

void RecruitForm::Bind()
{
    BindTabs("tabBar", {"tabBtnDark1", "tabBtnDark2"}, [this](int tab) {
        m_CurCardIndex = tab;
        Invalidate();
    });
    At("btnTen.title").SetText(Text("text_recruit_btn_tentimes", 10));
    BindClick("btnOne", [this] { Recruit(1); });
    BindClick("btnTen", [this] { Recruit(10); });
    BindClick("btnFree", [this] { RecruitFree(); });
    BindClick("permentItem.btnDetails", OddsSound,
              [this] { The<engine::Forms>().Open(UIFormId::RecruitProbabilityDetailsForm, Card()); });
    BindClick("top.toShop", UISounds::Click, [] { GoTo(Jump::DiamondShop, {UIFormId::RecruitForm}); });
    BindCloseButton("returnBtn", UISounds::Close);
    ShowCountdown("timeItem.text", [] { return The<RecruitManager>().RefreshFreeTime(); });
    // Releases the buttons after refused draws too. A refusal without a text stays silent, for
    // example when the pool has closed in the meantime.
    On<DBRecruitEvent>([this](const DBRecruitEvent& event) {
        m_IsClick = false;
        if (event.ResponseResult == DBResponseResultEnum::SUCCESS) return Refresh();
        if (!event.Message.empty()) CommonUtility::FlyUIText(event.Message);
    });
    RefreshOn<AdsLoadedRefreshEvent>();
}

void RecruitForm::OnOpened()
{
    m_IsClick = false;
    // Has to be reset along with the list: an index of 1 kept from an earlier opening would be out
    // of range if only one pool is open now.
    m_CurCardIndex = 0;
    m_RecruitCardInfos = The<RecruitManager>().GetRecruitCardList();
    if (m_RecruitCardInfos.empty()) {
        CommonUtility::FlyUIText(Text("text_main_prompt_unlock"));
        return Close();
    }
    At("tabBar.tabBtnDark2").SetVisible(m_RecruitCardInfos.size() > 1);
    SelectTab("tabBar", 0);
    CheckGuide();
}

void RecruitForm::Refresh()
{
    // Card() throws on an empty list, so there is nothing to fill in when no pool is open.
    if (m_RecruitCardInfos.empty()) return;
    const VOItemInfo& ticket = Card().RecruitCostItem;
    Root().SetPage("CtrlMode", m_CurCardIndex);
    At("top.text1").SetText(UIExtension::GetString(float(GetItemNum(ticket.Id))));
    At("top.icon").SetPicture(ticket.Icon);
    At("top.toShop.text2").SetText(std::to_string(GetItemNum(int(ItemIdEnum::Diamond))));
    for (const char* price : {"btnOne.oneConsume", "btnTen.tenConsume"}) At(price).At("icon").SetPicture(ticket.Icon);
    At("permentItem.textTitle").SetText(Text("text_recruit_title_" + std::to_string(Card().RecruitGroup)));
    ShowAdvertState(At("btnFree"), true, {.AcceptsTickets = false});
    const int remainingDraws = The<RecruitManager>().GetBigGuarantRestTimes(Card().RecruitGroup);
    At("permentItem.until").SetText(Text("text_recruit_until", remainingDraws));
    // The bar grows towards the guarantee. With a limit of 80 and 20 draws left it shows 1 - 20/80
    // = 0.75; right after a featured hero it is at 0. The casts prevent an integer division.
    At("permentItem.way").SetAmount(1 - float(remainingDraws) / float(GetDRGameBasic().RecruitBigGuarant));
    FillList(
        "permentItem.roles", The<RecruitManager>().GetProbabilityUpRoleInfoList(Card().RecruitGroup),
        [](Widget& cell, const VONewRoleInfo& role) {
            cell.SetPage("stars", role.RoleStar);
            cell.At("image").SetPicture(role.RoleVertan);
            cell.At("name").SetText(role.RoleName);
            cell.At("star").SetPage(role.RoleStar);
            cell.At("location").SetPicture(role.RoleProfessionImage);
            // The id is copied because `role` belongs to a temporary list that is gone by the time
            // of the click.
            cell.OnClick([id = role.RoleId] {
                PlayUISound(RecruitSound);
                The<engine::Forms>().Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{1, id, {id}});
            });
        });
}

// The free draw replaces the button for a single draw while an advert is available.
void RecruitForm::Update(float, float)
{
    // Polled here instead of in Refresh, since the waiting time can end and an advert can arrive
    // while the page is open. The countdown disappears as soon as the draw is due, even if no
    // advert is available yet.
    const bool isDue = The<RecruitManager>().IsFreeDue();
    At("timeItem").SetVisible(!isDue);
    Root().SetPage("isFree", isDue && HasAdvert());
}

// Tickets are used first. If they don't cover all the draws, nothing is drawn until the player has
// agreed to pay diamonds for the missing ones.
void RecruitForm::Recruit(int times)
{
    // Sets the flag and tests its old value in one step: the first click passes, further ones
    // return until the result has cleared the flag.
    if (std::exchange(m_IsClick, true)) return;
    Fire(times == 1 ? ClickReport{10, "招募单抽按钮", 1} : ClickReport{11, "招募十连抽按钮", 1});
    PlayUISound(DrawSound);
    const int group = Card().RecruitGroup;
    if (The<RecruitManager>().IsRecruitTicketEnough(group, times))
        The<RecruitManager>().Recruit(group, times, false);
    else
        AskForDiamonds(times);
}

void RecruitForm::RecruitFree()
{
    if (std::exchange(m_IsClick, true)) return;
    Fire(ClickReport{10, "招募免费按钮", 1});
    PlayUISound(DrawSound);
    // The advert can outlast this page. The draw is therefore started before `form` is tested, so
    // a player who watched to the end gets it even if the page is gone. Only the flag needs the
    // living form. The group is captured at the click, so a later change of tab doesn't redirect
    // the draw.
    const auto onAdvertEnd = [this, form = Ref<engine::Form>(this), group = Card().RecruitGroup](Outcome outcome) {
        if (outcome == Outcome::Done) return The<RecruitManager>().RecruitFree(group);
        if (form) m_IsClick = false;
    };
    WatchAdvert("招募单抽", [] { return The<RecruitManager>().IsFreeDue(); }, onAdvertEnd, {.AcceptsTickets = false});
}

// Asks for the missing part only: for ten draws with 7 tickets, the text names 3 tickets and their
// price in diamonds.
void RecruitForm::AskForDiamonds(int times)
{
    const int group = Card().RecruitGroup;
    const int price = The<RecruitManager>().GetRecruitNeedAdditionDiamond(group, times);
    ConfirmTipsFormData data;
    data.Title = Text("text_recruit_2_title");
    data.Content = Text("text_recruit_2_info", The<RecruitManager>().GetNeedAdditionRecruitTicket(group, times),
                        Card().RecruitCostItem.Name, price, Text("text_name_item_1002"));
    data.CancelCallback = [this] { m_IsClick = false; };
    // Leaving with the back key counts as Cancel, so it releases the buttons as well.
    data.BackKeyAnswer = data.Cancel;
    // Uses the group and price that the dialog showed, not those of the current tab. The flag is
    // cleared here only when diamonds are lacking; otherwise the event from Recruit does it.
    data.ConfirmCallBack = [this, group, times, price] {
        if (RequireItems(ItemIdEnum::Diamond, price, {UIFormId::RecruitForm}))
            The<RecruitManager>().Recruit(group, times, true);
        else
            m_IsClick = false;
    };
    Confirm(std::move(data));
}

// ---- Probabilities

namespace {
// Rounds to two decimals. A number exactly between two results becomes the even one: 0.125 becomes "0.12%".
std::string Percent(float percent) { return Format("{0}%", std::nearbyint(percent * 100) / 100); }
}

void RecruitProbabilityDetailsForm::Bind()
{
    BindCloseButton("btnReturn", CloseOddsSound);
    // The arrow depends on the scroll position, so it is updated while scrolling, and once more at
    // the end of Refresh, when the content may have a new length.
    At("list").OnScroll([this] { ShowGuide(); });
}

// Shows the arrow unless the list is scrolled to the end.
void RecruitProbabilityDetailsForm::ShowGuide()
{
    // The last tenth counts as the end: with a range of 1000, the arrow disappears at 900. A list
    // that fits without scrolling has range 0, and as 0 < 0 is false, it gets no arrow.
    At("guide").SetVisible(At("list").ScrollPosition() < 0.9f * At("list").ScrollRange());
}

void RecruitProbabilityDetailsForm::Refresh()
{
    const int group = Need<VORecruitCardInfo>().RecruitGroup;
    const auto& manager = The<RecruitManager>();
    const auto marked = [](int times) { return Format("[size=30][b]{0}[/b][/size]", times); };
    const bool isPermanent = group == RecruitManager::PermanentGroup;
    Root().SetPage("isOne", !isPermanent);
    At("list.RulesColumn.content1")
        .SetText(Text("text_recruit_1_info_1", marked(manager.GetSmallGuarantRestTimes(group))));
    At("list.RulesColumn.content2")
        .SetText(Text("text_recruit_1_info_2", marked(manager.GetBigGuarantRestTimes(group))));
    // The permanent pool has no featured heroes.
    if (const auto heroes = manager.GetProbabilityUpRoleInfoList(group); heroes.size() == 3)
        At("list.RulesColumn.featured")
            .SetText(Text("text_recruit_1_info_5", marked(manager.GetBigGuarantRestTimes(group)), heroes[0].RoleName,
                          heroes[1].RoleName, heroes[2].RoleName));

    std::vector<VORecruitRuleRoleInfo> featured;
    // Splits the featured heroes by stars, highest first. A tier without any still gets a line
    // here, which ShowHeroes drops.
    for (const int star : {3, 2, 1}) {
        VORecruitRuleRoleInfo line{star, manager.GetProbabilityUpPercent(group, star), {}};
        for (const VONewRoleInfo& role : manager.GetProbabilityUpRoleInfoList(group)) {
            if (role.RoleStar == star) line.RoleInfoList.push_back(role);
        }
        featured.push_back(std::move(line));
    }
    ShowHeroes(At("list.Featured"), featured);
    // The manager lists the tiers from one star upwards; this page shows the highest first.
    auto tiers = manager.GetRecruitRuleRoleInfoList(group);
    std::reverse(tiers.begin(), tiers.end());
    ShowHeroes(At("list.ProbabilityColumn"), tiers);
    // The title comes from the position alone: index 0 uses the text ending in 1. The order of the
    // manager's list must therefore match the numbering of these texts.
    FillList("list.OtherItemColumn.otherItemList", manager.GetRecruitRuleItemInfoList(group),
             [](Widget& cell, const VORecruitRuleItemInfo& line, int index) {
                 cell.At("title").SetText(Text("text_recruit_1_title_item_" + std::to_string(index + 1)));
                 cell.At("value").SetText(Percent(line.Percent));
             });
    // Only the first fill jumps to the top, so a later refresh keeps the reader's place.
    if (IsFirstFill()) At("list").SetScrollPosition(0);
    ShowGuide();
}

// Fills one column with a cell for each tier and, inside it, a cell for each hero. Tiers without
// heroes are removed beforehand, so the number of cells matches what is shown.
void RecruitProbabilityDetailsForm::ShowHeroes(Widget& column, const std::vector<VORecruitRuleRoleInfo>& lines)
{
    std::vector<VORecruitRuleRoleInfo> shown = lines;
    std::erase_if(shown, [](const auto& line) { return line.RoleInfoList.empty(); });
    // Moves on by one with each cell, in `line++` below. This relies on SetCells calling back once
    // for each cell, in order, and before it returns, since `shown` is local.
    auto line = shown.begin();
    column.At("probabilityList").SetCells(int(shown.size()), [&](int, Widget& cell) {
        cell.At("probability").SetText(Percent(line->Percent));
        cell.At("starList").SetPage(line->Star);
        const auto& heroes = line++->RoleInfoList;
        cell.At("roleList").SetCells(int(heroes.size()), [&](int i, Widget& hero) {
            hero.At("roleIcon").SetPicture(heroes[size_t(i)].RoleIcon);
            hero.At("roleName").SetText(heroes[size_t(i)].RoleName);
        });
    });
}

// Takes the second open pool, so two pools must be open; at(1) throws otherwise.
std::any RecruitProbabilityDetailsForm::Sample() { return The<RecruitManager>().GetRecruitCardList().at(1); }

}
