/*
 * Three battle events drive one recorder per skill: the start sets its sum to zero, damage adds to
 * it, and the end fires the sum for display. Damage that comes before a start or after the end is
 * dropped.
 */
#include "game/battle/hud/battle_report_manager.h"

#include "game/battle/hud_events.h"
#include "game/data/config/game_config.h"

namespace game {

void BattleReportManager::Init(Scope& battle)
{
    battle.On<BattleReportStartRecordRequestEvent>([this](const auto& event) { StartRecord(event.SkillId); });
    battle.On<BattleReportEndRecordRequestEvent>([this](const auto& event) { EndRecord(event.SkillId); });
    battle.On<BattleReportRecordDamageRequestEvent>(
        [this](const auto& event) { RecordDamage(event.SkillId, event.Damage); });
}

void BattleReportManager::StartRecord(int skillId)
{
    const Ints& reported = GameConfig().BATTLE_REPORT_ROLE_SKILL_ID;
    // Skills that are not in the configured list get no recorder, so the other two methods ignore
    // them.
    if (Contains(reported, skillId)) m_ReportRecorderDict[skillId] = {true, 0};
}

void BattleReportManager::RecordDamage(int skillId, int damage)
{
    const auto found = m_ReportRecorderDict.find(skillId);
    if (found != m_ReportRecorderDict.end() && found->second.IsStarted) found->second.Sum += damage;
}

void BattleReportManager::EndRecord(int skillId)
{
    const auto found = m_ReportRecorderDict.find(skillId);
    if (found == m_ReportRecorderDict.end() || !found->second.IsStarted) return;
    // Cleared first, so a second end event for the same cast fires nothing.
    found->second.IsStarted = false;
    // The division cuts off the last digit: skill 10213 is reported as 1021.
    if (found->second.Sum > 0) Fire(ShowReportDamage{skillId / 10, found->second.Sum});
}

}
