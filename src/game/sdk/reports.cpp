/*
 * Turns game events into statistics for two receivers: custom events for the platform and forms
 * for the report server. SendReports subscribes the handlers, where SendToPlatform serves the
 * platform and FieldsOf builds the form for the server. An empty form means that nothing is sent.
 * The handlers for the start and the end of a battle share the start time, from which the duration
 * is computed. If the server is on, the player is finally registered or, with a known id, logged
 * in.
 */
#include "game/sdk/reports.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/app/values.h"
#include "engine/base/calendar.h"
#include "game/core/constants.h"
#include "game/core/date_time.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"
#include "game/core/setting_manager.h"
#include "game/data/rows/goods.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/heroes/chip_system_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/heroes/role_events.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/mall/mall_views.h"
#include "game/meta/relics/relic_manager.h"
#include "game/save/views/role_view.h"
#include "game/sdk/device.h"
#include "game/sdk/report_server.h"
#include "game/sdk/sdk_component.h"
#include "game/sdk/talvora.h"

#include <algorithm>

namespace game {

constexpr auto EnumNames(ItemTypeEnum) { return engine::NamesUpTo<ItemTypeEnum::CHIP_DEBRIS>(); }

namespace {

DateTime Now() { return The<engine::Calendar>().Now(); }

// ---- Platform analytics

std::string StageText(const VOStageInfo& stage, const char* separator)
{
    // The title "1-2" with difficulty 3 and the separator "难度" gives "1-2难度3".
    return stage.StageTitle + separator + std::to_string(stage.StageDifficulty);
}

void SendToPlatform(const EnterBattleReport& report)
{
    The<SDKComponent>().CustomEvent("BattleStart", {{"BattleStart", report.IsAgain ? "再次挑战关卡" : "战斗开始"},
                                                    {"开始关卡", StageText(report.Stage, "难度")}});
    // Unlike the platform's event above, the name in the click report has a colon after the word:
    // "1-2难度：3开始行动".
    const std::string stage = StageText(report.Stage, "难度：");
    // Fired as an event instead of being sent here, so it reaches the server through the handler
    // for ClickReport, and only if the server is on.
    Fire(report.IsAgain ? ClickReport{87, stage + "再次挑战按钮", 1} : ClickReport{75, stage + "开始行动", 1});
}

void SendToPlatform(const GuideReport& report)
{
    const std::string step = std::to_string(report.Step);
    // The two events differ in more than the case of their names: the end of step 12 sends the
    // step as the value "12", the beginning sends it within the label's name, "Guide12".
    if (report.IsDone)
        The<SDKComponent>().CustomEvent("guide", {{"完成引导ID", step}});
    else
        The<SDKComponent>().CustomEvent("Guide", {{"Guide" + step, "引导开始执行"}});
}

bool IsWon(const BattleReport& report) { return report.Result == BattleFinishResultEnum::MISSION_SUCESS; }

std::string ReasonOf(const BattleReport& report)
{
    static constexpr const char* reasons[] = {"", "完成", "时间不足", "死亡", "任务未完成", "放弃挑战"};
    // The result is the index, so the texts have to stay in the order of BattleFinishResultEnum,
    // whose values must lie between 0 and 5 here.
    return reasons[size_t(report.Result)];
}

void SendToPlatform(const BattleReport& report, const std::string& duration)
{
    The<SDKComponent>().CustomEvent("BattleEnd", {{"BattleEnd", "战斗结束"},
                                                  {"结束关卡", StageText(report.Stage, "难度")},
                                                  {"挑战结果", IsWon(report) ? "成功" : "失败"},
                                                  {"结果原因", ReasonOf(report)},
                                                  {"挑战时长", duration}});
    // Fired after a victory only; a lost battle does not request an upload.
    if (IsWon(report)) Fire(ArchiveUploadRequest{});
}

// ---- Report server: each function returns the fields of a report in the server's order. Empty: not sent.

using engine::WebForm;

std::string Text(int number) { return std::to_string(number); }
// Empty until the server's answer to Register has been stored.
std::string Uid() { return The<PlayerManager>().GetAPIUserId(); }
std::string ChannelName() { return std::string(engine::NameOf(The<SDKComponent>().Build().Platform)); }

WebForm Registration()
{
    const BuildSettings& build = The<SDKComponent>().Build();
    const engine::Language language = The<SettingManager>().GetLanguage();
    // There is no uid among these fields, because the server assigns it in its reply. Languages
    // other than the two named below are sent as "0".
    return {{"idfa", SDKUtility::GetUUID()},
            {"channel", ChannelName()},
            {"company", std::string(NameOf(build.Company))},
            {"system", Device::GetPlatform()},
            {"version", The<SettingManager>().GetGameVersion()},
            {"istest", build.IsTest ? "2" : "1"},
            {"region", SDKUtility::GetCountry()},
            {"ip", Device::GetIP()},
            {"lan", language == engine::Language::ChineseTraditional ? "1"
                    : language == engine::Language::English          ? "2"
                                                                     : "0"}};
}

WebForm Status()
{
    const auto& bag = The<ItemManager>();
    // The field "gold" carries the number of diamonds, and "mission_maxid" looks at normal
    // difficulty alone, so progress in harder chapters does not show in it.
    return {{"uid", Uid()},
            {"total_days", Text(The<DateTimeComponent>().GetCumulativeTime())},
            {"gold", Text(bag.GetItemNum(ItemIdEnum::Diamond))},
            {"bill", Text(bag.GetItemNum(ItemIdEnum::Bill))},
            {"channel", ChannelName()},
            {"version", The<SettingManager>().GetGameVersion()},
            {"mission_maxid", Text(The<ChapterManager>().GetUnlockedHighestStageId(StageDifficulty::Normal))}};
}

WebForm FieldsOf(const ClickReport& report)
{
    if (report.Position == 0) return {};
    return {
        {"uid", Uid()}, {"position", Text(report.Position)}, {"name", report.Name}, {"result", Text(report.Result)}};
}

WebForm FieldsOf(const PurchaseReport& report)
{
    // Without a network no form is built, so the report is not queued for later either.
    if (!HasNetwork()) return {};
    const DRRechargeLib* row = engine::Rows<DRRechargeLib>().Find(report.GoodsId);
    // Goods without a row are allowed: the type falls back to the zero value of GoodsKind, and the
    // name stays the plain goods id.
    const GoodsKind type = row ? row->RechargeType : GoodsKind();
    // Depends on the order of GoodsKind: a kind from StarPass on counts as a pass. A new kind
    // placed behind it would be reported as a pass too.
    const bool isPass = type >= GoodsKind::StarPass, isAdFree = type == GoodsKind::AdFree;
    // The server expects a failure for each attempt to buy a pass or the pack that removes adverts.
    const bool hasSucceeded = report.Result && !(report.IsBuy && (isPass || isAdFree));
    std::string kind = report.Kind, position = report.Position, name = Text(report.GoodsId), owned = "0";
    if (isAdFree) {
        kind = "付费去广告";
        position = "付费去广告界面";
    } else if (!isPass) { // reports about battle passes already contain all texts
        // Replaces the kind given by the event. A type without a text here is sent with an empty
        // kind.
        kind = type == GoodsKind::BlackMarket   ? "超级礼包"
               : type == GoodsKind::FirstCharge ? "首冲礼包"
               : type == GoodsKind::Diamonds    ? "钻石充值"
                                                : "";
        VOMallBaseInfo goods;
        if (row) goods.Init(*row, {});
        // The first reward names the goods, even if there are more: item 1001 gives "道具ID:1001".
        // Without rewards the name stays the goods id.
        if (!goods.RewardInfoList.empty()) {
            const VOUIItemInfo& first = goods.RewardInfoList.front();
            const bool isHero = first.Type == UIItemTypeEnum::Role;
            name = (isHero ? "角色ID:" : "道具ID:") + Text(first.ID);
            // The number owned at the time of the report. For a hero it stays "0".
            if (!isHero) owned = Text(The<ItemManager>().GetItemNum(first.ID));
        }
    }
    // An attempt to buy the pack without adverts is sent as type "1" with "购买失败", even if the
    // event's Result is true. Its successful result follows as type "2" with "购买成功". The price of
    // this pack gets a "$" in front, other prices are sent as the event holds them.
    return {{"type", report.IsBuy ? "1" : "2"},
            {"uid", Uid()},
            {"pur_type", kind},
            {"pur_position", position},
            {"pur_name", name},
            {"pur_grade", (isAdFree ? "$" : "") + report.Price},
            {"goods_left", owned},
            {"result", hasSucceeded ? "购买成功" : "购买失败"}};
}

WebForm FieldsOf(const AdReport& report)
{
    if (!HasNetwork()) return {};
    return {{"type", Text(report.Type)},
            {"uid", Uid()},
            {"ad_type", "激励视频"},
            {"ad_postion", report.Position},
            {"result", report.Result ? "成功" : "失败"}};
}

WebForm FieldsOf(const ItemReport& report)
{
    WebForm fields{{"type", report.IsGain ? "1" : "2"}, {"uid", Uid()}};
    const auto add = [&](const char* name, std::string value) { fields.emplace_back(name, std::move(value)); };
    const std::string number = Text(report.ItemId);
    // The kind decides which fields exist: item_type is sent for bag items alone, so the forms
    // differ in length.
    switch (report.Kind) {
    case ItemReport::Item:
        add("item_type", std::string(NameOf(VOItemInfo(report.ItemId, 0).ItemType)));
        add("item_name", "道具ID:" + number);
        break;
    case ItemReport::Role: add("item_name", The<NewRoleManager>().GetRoleInfo(report.ItemId)->RoleName); break;
    case ItemReport::Chip: add("item_name", "芯片ID:" + number); break;
    case ItemReport::Relic: add("item_name", "遗物ID:" + number); break;
    }
    add("item_num", Text(report.Num));
    const bool isBag = report.Kind == ItemReport::Item;
    // A gained bag item has its text in "method" and an empty "reason"; a spent one has them the
    // other way round. Chips and relics use "method" in both directions and have no "reason". A
    // spent role carries the text in both fields.
    add("method", report.IsGain || !isBag ? report.Reason : "");
    if (isBag || report.Kind == ItemReport::Role) add("reason", report.IsGain ? "" : report.Reason);
    return fields;
}

WebForm FieldsOf(const CultivateReport& report)
{
    // Indexed by the event's Type, which therefore has to be between 0 and 3; 0 gives an empty
    // text.
    static constexpr const char* types[] = {"", "角色", "武器", "技能"};
    // Each cost closes itself with ";", so Join gets an empty separator.
    const std::string paid = engine::Join(report.Costs, "", [](const Reward& cost) {
        return Format("道具ID：{0},{1},{2};", cost.Id, NameOf(VOItemInfo(cost.Id, cost.Count).ItemType), cost.Count);
    });
    // A StarPhase of -1 means that there is no phase: the new value 5 is sent as "5", with phase 2
    // as "5_2".
    return {{"uid", Uid()},
            {"upgrade_type", types[report.Type]},
            {"upgrade_item", Text(report.PropertyType)},
            {"upgrade_item_data", paid},
            {"aflev", Text(report.NewValue) + (report.StarPhase == -1 ? "" : "_" + Text(report.StarPhase))},
            {"char_id", Text(report.RoleId)},
            {"desid", Text(report.UpgradedId)}};
}

WebForm FieldsOf(const GuideReport& report)
{
    // The server learns only of the beginning of a step; the end goes to the platform alone.
    if (report.IsDone) return {};
    return {{"uid", Uid()}, {"guide_type", "1"}, {"guide_id", Text(report.Step)}, {"guide_name", ""}};
}

// The team's heroes with their weapons and skills; after the battle also their chips and relics.
std::string TeamText(int team, bool isEnd)
{
    std::string text = "角色数据=>";
    int position = 0;
    for (const auto& role : The<NewRoleManager>().GetCurrentTeamRoleInfoList(team)) {
        // Counted before the check for an empty place, so that heroes keep their place number: if
        // place 2 is empty, the next hero is still number 3.
        ++position;
        if (!role) continue;
        text += Format("[(角色{0}:{1},角色等级:{2},角色星级:{3}),(武器等级：{4},武器星级:{5}),(", position,
                       role->RoleName, role->RoleLevel, role->RoleStar, role->WeaponInfo.WeaponLevel,
                       role->WeaponInfo.WeaponStar);
        for (const VONewRoleSkillInfo& skill : role->SkillInfoList) {
            // Locked skills are listed before the battle but left out after it.
            if (isEnd && !skill.IsUnlock) continue;
            // Before the battle, skill 7 of level 2 gives "技能:7等级:2,". After it, with chip 31, the
            // text is "技能:7等级:2芯片：31", without a comma.
            text += Format("技能:{0}等级:{1}", skill.SkillId, skill.SkillLevel);
            if (!isEnd) text += ",";
            if (!isEnd) continue;
            for (const DBChipInfo& chip : The<ChipSystemManager>().GetEquipChipDbInfos(skill.SkillId))
                text += Format("芯片：{0}", chip.ChipId);
        }
        if (isEnd) {
            text += "),(";
            const auto* grids = The<RelicManager>().GetRoleRelicGridInfo(role->RoleId);
            // Null stands for a hero without relic places and is replaced by an empty list. The
            // loop runs over a copy.
            for (const DBRelicGridInfo& grid : grids ? *grids : std::vector<DBRelicGridInfo>()) {
                if (grid.Status == DBRelicGridInfo::Filled) text += Format("遗物:{0},", grid.RelicId);
            }
        }
        text += ")];";
    }
    return text;
}

WebForm StageFields(const VOStageInfo& stage)
{
    // An ordinary stage sends its difficulty as a number, a stage of another mode the fixed text
    // for daily missions.
    return {{"uid", Uid()},
            {"mission_mode", stage.StageMode == DailyMissionType::NONE ? Text(stage.StageDifficulty) : "日常本"},
            {"mission_id", Text(stage.StageId)},
            {"mission_name", ""}};
}

WebForm FieldsOf(const BattleStartReport& report)
{
    const VOStageInfo& stage = report.Stage;
    // Story battles send no start report, but their end is reported.
    if (stage.StageMode == DailyMissionType::STORY) return {};
    WebForm fields = StageFields(stage);
    const bool isHard = stage.IsHardChapter();
    fields.emplace_back("data", TeamText(isHard ? 3 : 0, false));
    return fields;
}

WebForm FieldsOf(const BattleReport& report, const std::string& duration)
{
    namespace Key = Constant::ProcedureData;
    const VOStageInfo& stage = report.Stage;
    WebForm fields = StageFields(stage);
    fields.emplace_back("duration", duration);
    // Story stages use team 1. The start report has no such case, because it skips these stages.
    fields.emplace_back("data", TeamText(stage.StageMode == DailyMissionType::STORY ? 1 : 0, true));
    // A key without a value is sent as empty text, so that the form keeps its fields and their
    // order.
    for (const auto& [name, key] : {std::pair{"switch_id_data", Key::SDKReportRoleSwitch},
                                    {"attrGrowth_id_data", Key::SDKReportAttrGrowth},
                                    {"roleRevive_id_data", Key::SDKReportRoleRevive},
                                    {"roleAirdrop_count", Key::SDKReportAirDropCount}})
        fields.emplace_back(name, The<engine::Values>().Get(key, ""));
    std::string rewards = "获得奖励=>";
    for (const VOUIItemInfo& reward : stage.RewardCommon) {
        // After a defeat the field holds nothing but its heading.
        if (IsWon(report)) rewards += Format("{0},数量:{1};", reward.ItemName, reward.Number);
    }
    fields.emplace_back("reward_data", rewards);
    fields.emplace_back("result", IsWon(report) ? "挑战成功" : "挑战失败");
    fields.emplace_back("reason", ReasonOf(report));
    return fields;
}

// The event type selects the overload of FieldsOf, so a new report needs such an overload and a
// call in SendReports. The handler keeps the pointer to the name, not a copy, so the name has to
// outlive the subscription, as a literal does.
template <class E>
void SendEach(engine::Scope& scope, const char* report)
{
    scope.On<E>([report](const E& event) {
        if (WebForm fields = FieldsOf(event); !fields.empty()) The<ReportServer>().Send(report, std::move(fields));
    });
}

void LogIn() { The<ReportServer>().Send("userstatus", Status()); }

void Register()
{
    // Send does not call this for a failed reply or one without data. The id then stays empty, and
    // the next SendReports registers again.
    The<ReportServer>().Send("register", Registration(), [](const std::string& id) {
        const auto isPlain = [](char c) { return c > ' ' && c <= '~'; };
        // Accepts up to 64 printable ASCII characters without spaces. A sentence or a page with
        // line breaks is refused instead of being stored as the player's id.
        if (id.size() > 64 || !std::all_of(id.begin(), id.end(), isPlain))
            return Log(engine::Level::Warning,
                       "the report server returned no user id, trying again at the next start");
        // Stored before LogIn, because Status reads the id through Uid.
        The<PlayerManager>().SetAPIUserId(id);
        LogIn();
    });
}

}

void SendReports(engine::Scope& scope)
{
    // Shared ownership, because both handlers use it after this function has returned.
    const auto began = std::make_shared<DateTime>(); // start of the battle
    auto& server = The<ReportServer>();
    server.Begin(The<SDKComponent>().Build().APIUrl);
    // The platform's events are subscribed before the check for the server, so they are sent
    // without a server address too.
    scope.On<EnterBattleReport>([](const EnterBattleReport& report) { SendToPlatform(report); });
    scope.On<GuideReport>([](const GuideReport& report) { SendToPlatform(report); });
    scope.On<BattleStartReport>([began] { *began = Now(); });
    scope.On<BattleReport>([began](const BattleReport& report) {
        const std::string duration = DateTimeComponent::GetTimeDifference2String(Now(), *began);
        SendToPlatform(report, duration);
        // Sent here and not by SendEach, because this form also needs the duration. Both receivers
        // get the same text for it.
        if (The<ReportServer>().IsOn()) The<ReportServer>().Send("endplay", FieldsOf(report, duration));
    });
    if (!server.IsOn()) return;

    SendEach<ClickReport>(scope, "click");
    SendEach<PurchaseReport>(scope, "purchase");
    SendEach<AdReport>(scope, "adshow");
    SendEach<ItemReport>(scope, "items");
    SendEach<CultivateReport>(scope, "upgrade");
    SendEach<GuideReport>(scope, "guide");
    SendEach<BattleStartReport>(scope, "startplay");
    // A stored id means that an earlier registration succeeded, so the status is enough.
    if (Uid().empty())
        Register();
    else
        LogIn();
}

}
