/*
 * Turns the skills of one JSON file into two tables, with a row for each level and for each chip,
 * and replaces number names in texts by indexes. ReadLines parses and checks the file anew for
 * each of ReadSkills, ReadChips and SkillTexts. NumbersAt and then AddBuffs collect a skill's
 * numbers, both for the rows and for the texts. A text refers to a number by its position in that
 * list, so both sides must build it alike. Many mistakes in the data are reported through Job, so
 * that reading can go on; others end in Fail.
 */
#include "pack/skills.h"

#include "engine/base/json.h"
#include "engine/base/lists.h"
#include "engine/base/text.h"
#include "game/battle/skills/skill_reader.h"
#include "game/core/enums/attributes.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/heroes.h"
#include "pack/growth.h"
#include "pack/table.h"
#include "pack/texts.h"
#include "pack/unreadable.h"

#include <algorithm>
#include <cmath>

namespace pack {

using namespace engine;

namespace {

const std::string File = "tables/skills.json";

// Returns the number of a skill's levels. The skill of a weapon has one level for each number of stars, from 0.
int LevelsOf(const SkillGrowth& skill) { return skill.Kind == SkillKind::weapon ? MaxStar + 1 : 10; }

// Returns a skill's number at a level: rounded down to an integer if the number is 20 or more, otherwise rounded to
// one decimal.
float ValueAtLevel(float first, float percent, int level)
{
    // Growth is a share of the first value, not of the level before: 18 with 10 percent at level 3
    // is 18 * 120 / 100 = 21.6, which becomes 21.
    const float value = first * (100 + percent * float(level - 1)) / 100;
    // The 0.01 keeps a product that comes out as 23.9999 instead of 24 from dropping to 23.
    return value >= 20 ? std::floor(value + 0.01f) : std::round(value * 10) / 10;
}

// The numbers that a skill's texts can name, in the order of SkillBuffValue.
using Numbers = OrderedMap<std::string, float>;

// The names and their order are the same at every level; only the values differ. Check and
// SkillTexts rely on this when they ask for level 1 only.
Numbers NumbersAt(const SkillGrowth& skill, int level)
{
    Numbers all;
    for (const auto& [name, value] : {std::pair{"every", skill.Cooldown},
                                      {"chance", skill.Chance},
                                      {"at", skill.TriggerValue},
                                      {"range", skill.Range},
                                      {"distance", skill.Distance},
                                      {"seconds", skill.Seconds},
                                      {"damage", skill.Damage}}) {
        // Zero counts as not given, so such a number gets no name and takes no position.
        if (value != 0) all[name] = value;
    }
    for (const auto* own : {&skill.OwnNumbers, &skill.AttributeBonuses}) {
        for (const auto& [name, values] : *own) {
            // A single value serves all levels, otherwise there is one value per level. A list
            // that is too short gives 0, because ReadLines also returns skills that failed the
            // check.
            const size_t at = values.Values.size() == 1 ? 0 : size_t(level - 1);
            all[name] = at < values.Values.size() ? values.Values[at] : 0;
        }
    }
    for (const auto& [name, percent] : skill.GrowthPercents) {
        // Growth comes after the lists and also runs at level 1, where it only rounds the number.
        if (float* value = all.Find(name)) *value = ValueAtLevel(*value, percent, level);
    }
    return all;
}

// Adds three numbers for each buff of a skill, so that texts can name them: two values and the duration in seconds.
// They are called buff1, more1 and lasts1 for the first buff.
void AddBuffs(const SkillGrowth& skill, const Table<game::DRBuff>& buffs, Numbers& all)
{
    int index = 0;
    for (const auto& [id, chance] : skill.Buffs) {
        const game::DRBuff* buff = buffs.Find(id);
        const auto figure = [&](size_t i) {
            // An unknown buff or a missing figure gives 0. Its names are still added, so that the
            // positions of later numbers do not move.
            return buff && i < buff->BuffFigureList.size() ? buff->BuffFigureList[i] : 0;
        };
        const std::string number = std::to_string(++index);
        all["buff" + number] = figure(0);
        all["more" + number] = figure(1);
        all["lasts" + number] = buff ? buff->BuffSec : 0;
    }
}

// Returns a chip's icon by its effect: 1 damage, 2 speed, 3 defence or healing, 4 more shots or targets, 5 duration.
int ChipSign(std::string_view kind)
{
    // The first word found wins, so the order matters: Common_SkillCdTimeReduce contains Cd, Time
    // and Reduce, and gets 2.
    for (const auto& [word, sign] : {std::pair{"Speed", 2},
                                     {"Cd", 2},
                                     {"Time", 5},
                                     {"Num", 4},
                                     {"Count", 4},
                                     {"Round", 4},
                                     {"Hp", 3},
                                     {"Treat", 3},
                                     {"Shield", 3},
                                     {"Def", 3},
                                     {"Reduce", 3}}) {
        if (kind.find(word) != kind.npos) return sign;
    }
    return 1;
}

// The position of a name in this list serves as its ChipType value. If the enum grows at its end,
// the new last type must be named here.
constexpr auto ChipKinds = NamesUpTo<game::ChipType::Common_SkillCdTimeReduce>();

// Records which numbers and chips a skill's code reads.
struct RequiredNumbers final : game::SkillReader {
    std::vector<std::string> Names;
    std::vector<std::string_view> Chips;

private:
    // Looks nothing up: it notes the request and returns 0, so a skill's code can be asked what it
    // needs without real values. A number without a name still records its chip.
    float Number(std::string_view name, game::ChipType chip, game::TalentTypeEnum, float) override
    {
        if (!name.empty()) Names.emplace_back(name);
        Chips.push_back(ChipKinds[size_t(chip)]);
        return 0;
    }
};

struct SkillLine {
    int Id = 0, Line = 0;
    SkillGrowth Skill;

    void Check(Job& job) const
    {
        const auto error = [&](const std::string& text) { job.Error(File, Line, Format("{0}: {1}", Id, text)); };
        if (Skill.Kind == SkillKind::none) error("kind is missing");
        // The three share one column: RowOf adds them up in SkillTriggerValue, which only works if
        // two of them are 0.
        if ((Skill.Cooldown != 0) + (Skill.Chance != 0) + (Skill.TriggerValue != 0) > 1)
            error("only one of every, chance and at is allowed");
        const int levels = LevelsOf(Skill);
        for (const auto* own : {&Skill.OwnNumbers, &Skill.AttributeBonuses}) {
            for (const auto& [name, values] : *own) {
                if (values.Values.size() != 1 && int(values.Values.size()) != levels)
                    error(Format("{0}: expected one number, or {1} for {1} levels", name, levels));
            }
        }
        const Numbers numbers = NumbersAt(Skill, 1);
        for (const auto& [name, percent] : Skill.GrowthPercents) {
            if (!numbers.Has(name)) error(Format("grows: the skill has no number {0}", name));
        }
        for (const game::SkillEntry& entry : game::SkillEntries::All()) {
            if (entry.Skill == Id) CheckRequired(entry, numbers, error);
        }
    }

private:
    template <class F>
    void CheckRequired(const game::SkillEntry& entry, const Numbers& numbers, F error) const
    {
        RequiredNumbers required;
        entry.Read(required);
        std::vector<std::string> own; // keys of Skill.OwnNumbers, in the order in which the skill's code reads them
        for (const std::string& name : required.Names) {
            if (!numbers.Has(name)) error(Format("{0} is missing", name));
            if (Skill.OwnNumbers.Has(name)) own.push_back(name);
        }
        // RowOf writes these numbers without their names, so their order must match the code. If
        // the code reads a, then b, but the file lists b, then a, both are reported. `index` moves
        // only for numbers that the code reads, so an unused one does not cause errors for those
        // after it.
        size_t index = 0;
        for (const auto& [name, values] : Skill.OwnNumbers) {
            const auto at = std::find(own.begin(), own.end(), name);
            if (at == own.end())
                error(Format("with: the skill's code does not use {0}", name));
            else if (size_t(at - own.begin()) != index++)
                error(Format("with: {0} must be in the same order as in the skill's code", name));
        }
        const size_t common = size_t(game::ChipType::Common_RevetHpPercent); // first chip type that fits all skills
        for (const auto& [name, value] : Skill.Chips) {
            const bool isDamage = name == "AttackPercent" && Skill.Damage != 0;
            // An unknown name gets the position after the last kind; ReadChips fails on it.
            const size_t kind = size_t(std::find(ChipKinds.begin(), ChipKinds.end(), name) - ChipKinds.begin());
            if (!isDamage && kind < common && !Contains(required.Chips, name))
                error(Format("chips: the skill's code does not use {0}", name));
        }
    }
};

std::vector<SkillLine> ReadLines(Job& job)
{
    std::vector<SkillLine> lines;
    if (!job.Has(File)) return lines;
    for (const auto& [id, json] : ParseFile(job, File).Members) {
        SkillLine line{ToInt(id), json.Line, {}};
        std::vector<Problem> problems;
        ReadJson(json, line.Skill, FieldCheck::Known, &problems);
        for (const Problem& problem : problems) job.Error(File, problem.Line, problem.Text);
        // Checking a skill that was only partly read would add misleading errors. The skill is
        // returned all the same, as is one that fails the check, so callers must cope with wrong
        // data.
        if (problems.empty()) line.Check(job);
        lines.push_back(std::move(line));
    }
    return lines;
}

std::string ToText(float value) { return Format("{0}", value); }

// Returns how many relics a hero must wear to reach a skill's level: 1 for levels 4 and 5, 2 for 6 and 7, and so on.
int RelicsFor(const SkillGrowth& skill, int level)
{
    // This is integer division: level 10 gives 5 - 1 = 4, and level 1 gives -1, which is raised to
    // 0.
    return skill.Kind == SkillKind::weapon ? 0 : std::max(0, level / 2 - 1);
}

bool HasNewNumber(const SkillGrowth& skill, int level) // true: one of the skill's values changes at this level
{
    // Only the lists in OwnNumbers count, not growth by percent. With the values 3, 3, 4, level 3
    // is the only new one. For weapons the result is false at every level.
    const size_t at = size_t(level) - 1;
    for (const auto& [name, own] : skill.OwnNumbers) {
        if (at > 0 && at < own.Values.size() && own.Values[at] != own.Values[at - 1])
            return skill.Kind != SkillKind::weapon;
    }
    return false;
}

std::unique_ptr<game::DRNewRoleSkill> RowOf(const SkillLine& line, int level, const Table<game::DRBuff>& buffs)
{
    const SkillGrowth& skill = line.Skill;
    Numbers numbers = NumbersAt(skill, level);
    const auto number = [&](const std::string& name) { return numbers.Has(name) ? numbers.Get(name) : 0; };
    auto row = std::make_unique<game::DRNewRoleSkill>();
    // The level takes two digits: skill 10011 at level 3 gets 1001103.
    row->Id = line.Id * 100 + level;
    row->SkillGroup = line.Id;
    row->SkillLevel = level;
    row->SkillType = int(skill.Kind);
    row->SkillTrigger = skill.Cooldown != 0 ? 1 : skill.Chance != 0 ? 2 : 3;
    row->SkillTriggerValue = number("every") + number("chance") + number("at");
    row->SkillRange = number("range");
    row->SkillCastDistance = number("distance");
    row->SkillDuration = number("seconds");
    row->SkillValue = {ToText(number("damage"))};
    row->ObsDamageValue = skill.ObjectDamage;
    for (const auto& [buff, chance] : skill.Buffs) {
        row->SkillBuff.push_back(buff);
        row->SkillBuffAddRate.push_back(chance);
    }
    for (const auto& [name, values] : skill.OwnNumbers) row->OtherParams.push_back(ToText(number(name)));
    constexpr auto attributes = NamesUpTo<game::AttributeTypeEnum::MAX_HP>();
    for (const auto& [name, values] : skill.AttributeBonuses) {
        // The position of the name in the enum is the attribute's code, written next to its value.
        const auto code = std::find(attributes.begin(), attributes.end(), name);
        if (code == attributes.end()) Fail("{0}: there is no attribute {1}", line.Id, name);
        row->SkillAttrAdd.push_back({float(code - attributes.begin()), number(name)});
    }
    row->Upgradetounlock = RelicsFor(skill, level);
    row->UpgradeConsumption = SkillCost(skill.Kind == SkillKind::weapon ? 1 : level);
    // Adds 10 percent of the first value per level: 100 becomes 190 at level 10.
    row->SkillCE = int(ValueAtLevel(float(skill.Power), 10, level));
    // Must follow NumbersAt, as in SkillTexts: the positions in SkillBuffValue are the indexes
    // that ReplaceNumberNames puts into the texts.
    AddBuffs(skill, buffs, numbers);
    for (const auto& [name, value] : numbers) row->SkillBuffValue.push_back(ToText(value));
    return row;
}

// The texts of chips. Chips of a kind have the same texts, unless a skill has its own. If a text contains "%", the
// chip's value is in thousandths.
struct ChipTexts {
    std::map<std::string, bool, std::less<>> HasPercent; // for each text key: true if the text contains "%"

    explicit ChipTexts(Job& job)
    {
        for (const std::string& file : job.List("texts", ".tsv")) {
            EachLine(job, file, [&](const Line& line) {
                if (line.Cell(1).starts_with("text_Chip"))
                    HasPercent.emplace(line.Cell(1), line.OptionalCell(2).find('%') != line.OptionalCell(2).npos);
            });
        }
    }
    std::string Find(const char* what, int kind, int skill) const
    {
        // Title and description are looked up separately, so a skill can have its own title and
        // the common description. The returned key is always in HasPercent, which ReadChips needs
        // for its call of `at`.
        const std::string common = Format("text_Chip{0}_{1}", what, kind), own = Format("{0}_{1}", common, skill);
        if (HasPercent.contains(own)) return own;
        if (!HasPercent.contains(common)) Fail("{0}: there is no text {1}", skill, common);
        return common;
    }
};

}

// Lets a file give a plain number instead of a list with one value. The number is appended, so
// Values must be empty before. Writing goes through the whole list.
void ByLevel::Serialize(Archive& a)
{
    if (a.IsReading() && !a.IsList())
        a.Serialize(Values.emplace_back());
    else
        a.Serialize(Values);
}

std::vector<TableRow> ReadSkills(Job& job)
{
    const Table<game::DRBuff> buffs(job);
    const TextKeys texts = ReadTextKeys(job);
    std::vector<TableRow> rows;
    for (const SkillLine& line : ReadLines(job)) {
        for (int level = 1; level <= LevelsOf(line.Skill); ++level) {
            auto row = RowOf(line, level, buffs);
            const std::string text = Format("text_des_skill_{0}_{1}", line.Id, level);
            row->IsUnlockSpecialAttr = texts.contains(text);
            if (HasNewNumber(line.Skill, level) && !row->IsUnlockSpecialAttr)
                job.Error(File, line.Line,
                          Format("{0}: level {1} changes a number, so the text {2} is needed", line.Id, level, text));
            rows.push_back({line.Line, std::move(row)});
        }
    }
    return rows;
}

std::vector<TableRow> ReadChips(Job& job)
{
    const ChipTexts texts(job);
    std::vector<TableRow> rows;
    for (const auto& [skill, at, growth] : ReadLines(job)) {
        int index = 0;
        for (const auto& [name, value] : growth.Chips) {
            const auto kind = int(std::find(ChipKinds.begin(), ChipKinds.end(), name) - ChipKinds.begin());
            if (kind == int(ChipKinds.size())) Fail("{0}: unknown chip {1}", skill, name);
            auto row = std::make_unique<game::DRSkillChipLib>();
            // The second chip of skill 10012 gets Id 100122, role 1001, level 4 and a price of
            // 200. The index follows the order in the file, so moving a chip changes its Id, and
            // one digit leaves room for nine chips.
            row->Id = skill * 10 + ++index;
            row->Roleid = skill / 10;
            row->SkillId = skill;
            row->Chipsequencing = index;
            row->Chiptype = game::ChipType(kind);
            row->Chipvalue = value;
            row->ChipIcon = ChipSign(name);
            row->Name = texts.Find("title", kind, skill);
            row->Describe = texts.Find("description", kind, skill);
            row->CalculationType = texts.HasPercent.at(row->Describe) ? 2 : 1;
            row->UnlockLevel = 2 * index;
            row->UnlockDiamonds = 100 * index;
            row->ChipCE = 10;
            rows.push_back({at, std::move(row)});
        }
    }
    return rows;
}

SkillTexts::SkillTexts(Job& job)
{
    const Table<game::DRBuff> buffs(job);
    for (const SkillLine& line : ReadLines(job)) {
        // Level 1 is enough, because the names are the same at all levels. A skill without numbers
        // gets no entry in m_Names.
        Numbers numbers = NumbersAt(line.Skill, 1);
        AddBuffs(line.Skill, buffs, numbers);
        for (const auto& [name, value] : numbers) m_Names[line.Id].push_back(name);
    }
}

// Puts a position in place of each name in braces: if a skill's numbers are every and damage,
// "{damage}" becomes "{1}". A name that the skill lacks ends in Fail, and texts with other keys
// are returned unchanged.
std::string SkillTexts::ReplaceNumberNames(const std::string& key, const std::string& text) const
{
    constexpr std::string_view ofSkill = "text_des_skill_", ofWeapon = "text_des_weapon_"; // beginnings of text keys
    const bool isWeapon = key.starts_with(ofWeapon);
    if (!isWeapon && !key.starts_with(ofSkill)) return text;
    const std::string_view rest = std::string_view(key).substr(isWeapon ? ofWeapon.size() : ofSkill.size());
    // The key text_des_skill_10011_3 belongs to skill 10011, and text_des_weapon_1001_2 to 1001 *
    // 10 + 1, which is also 10011.
    const int number = ToInt(rest.substr(0, rest.find('_'))), skill = isWeapon ? number * 10 + 1 : number;
    std::string numbered;
    size_t from = 0;
    for (size_t open; (open = text.find('{', from)) != text.npos;) {
        const size_t close = text.find('}', open);
        const std::string name = text.substr(open + 1, close - open - 1);
        const auto known = m_Names.find(skill);
        const size_t index =
            known == m_Names.end()
                ? 0
                : size_t(std::find(known->second.begin(), known->second.end(), name) - known->second.begin());
        if (known == m_Names.end() || index == known->second.size())
            Fail("{0}: skill {1} has no {2}", key, skill, name);
        numbered += text.substr(from, open + 1 - from) + std::to_string(index);
        // The closing brace is copied with the next piece of text.
        from = close;
    }
    return numbered + text.substr(from);
}

void PackSkills(Job& job)
{
    const auto write = [&job](const char* table, const std::vector<TableRow>& rows) {
        // Holds references only, so `rows` must stay alive until the table is written.
        std::vector<std::reference_wrapper<const DataRow>> all;
        for (const TableRow& row : rows) all.push_back(*row.Row);
        WriteTable(job, table, all);
    };
    write("NewRoleSkill", ReadSkills(job));
    write("SkillChipLib", ReadChips(job));
}

}
