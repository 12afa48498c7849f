#include "game/sdk/reports.h"

#include "engine/base/calendar.h"
#include "game/core/date_time.h"
#include "game/core/names.h"
#include "game/sdk/sdk_component.h"

namespace game {

namespace {

std::string Named(const VOStageInfo& stage, const char* between)
{
    return stage.StageTitle + between + std::to_string(stage.StageDifficulty);
}

void Send(const SetOffReport& report)
{
    The<SDKComponent>().CustomEvent("BattleStart", {{"BattleStart", report.IsAgain ? "再次挑战关卡" : "战斗开始"},
                                                    {"开始关卡", Named(report.Stage, "难度")}});
    const std::string stage = Named(report.Stage, "难度：");
    Fire(report.IsAgain ? ClickReport{87, stage + "再次挑战按钮", 1} : ClickReport{75, stage + "开始行动", 1});
}

void Send(const GuideReport& report)
{
    const std::string step = std::to_string(report.Step);
    if (report.IsDone)
        The<SDKComponent>().CustomEvent("guide", {{"完成引导ID", step}});
    else
        The<SDKComponent>().CustomEvent("Guide", {{"Guide" + step, "引导开始执行"}});
}

void Send(const BattleReport& report, DateTime began)
{
    static constexpr const char* reasons[] = {"", "完成", "时间不足", "死亡", "任务未完成", "放弃挑战"};
    const bool isWon = report.Result == BattleFinishResultEnum::MISSION_SUCESS;
    const DateTime now = The<engine::Calendar>().Now();
    The<SDKComponent>().CustomEvent("BattleEnd",
                                    {{"BattleEnd", "战斗结束"},
                                     {"结束关卡", Named(report.Stage, "难度")},
                                     {"挑战结果", isWon ? "成功" : "失败"},
                                     {"结果原因", reasons[size_t(report.Result)]},
                                     {"挑战时长", DateTimeComponent::GetTimeDifference2String(now, began)}});
    if (isWon) Fire(ArchiveReport{});
}

}

void SendReports(engine::Scope& run)
{
    const auto began = std::make_shared<DateTime>();
    run.On<SetOffReport>([](const SetOffReport& report) { Send(report); });
    run.On<BattleStartReport>([began] { *began = The<engine::Calendar>().Now(); });
    run.On<GuideReport>([](const GuideReport& report) { Send(report); });
    run.On<BattleReport>([began](const BattleReport& report) { Send(report, *began); });
}

}
