/*
 * Checks the cells of all tables against small text rules that belong to their columns. A rule is
 * taken apart step by step: first a count of entries, then parts joined by "and", then
 * alternatives joined by "or", and at last single words or list shapes. A word can stand for a
 * literal, a number, a text, a picture, a file, or a set of names from the code, the forms or
 * another table. Such sets are collected when a rule first needs them and then kept, because many
 * cells ask for the same ones. Conditions and placeholders also read other columns of the current
 * row, so m_Row must be set before a rule is evaluated.
 */
#include "engine/app/entity.h"
#include "engine/app/forms.h"
#include "engine/base/content_json.h"
#include "engine/base/text.h"
#include "engine/gui/package.h"
#include "game/battle/population/item_effects.h"
#include "game/battle/register.h"
#include "game/core/enums/battles.h"
#include "game/core/enums/buffs.h"
#include "game/core/enums/fighting.h"
#include "game/core/enums/goods.h"
#include "game/core/enums/heroes.h"
#include "game/core/enums/items.h"
#include "game/core/enums/lobby.h"
#include "game/core/enums/modes.h"
#include "game/core/enums/tasks.h"
#include "game/core/form_ids.h"
#include "game/data/config/game_config.h"
#include "pack/listing.h"
#include "pack/pictures.h"
#include "pack/records.h"
#include "pack/suggest_name.h"
#include "pack/tables.h"
#include "pack/texts.h"
#include "pack/weapon_models.h"

#include <algorithm>
#include <map>
#include <set>

// Checks each value of the tables against what its column accepts, see game/data/rows/column_rules.h.
namespace pack {

using namespace engine;
using namespace game;

namespace {

// ---- Names from the game's code

template <auto... Values>
std::string_view Spelled()
{
    return __PRETTY_FUNCTION__; // for example "… [with auto ...Values = {game::Side::Left, (game::Side)7}; …"
}
// Casts the numbers from `First` on to the enumeration, so that one text spells all of them in
// order.
template <class E, int First, int... I>
std::string_view SpelledFrom(std::integer_sequence<int, I...>)
{
    return Spelled<E(First + I)...>();
}

// Returns the names and numbers of the enumeration's values between each `First` and `First` + 999.
template <class E, int... First>
NameSet Values()
{
    NameSet words;
    const std::make_integer_sequence<int, 1000> thousand;
    // Each range is one long text whose values stand in the order of their numbers, so `number` is
    // counted along with the pieces.
    for (auto [number, text] : {std::pair(First, SpelledFrom<E, First>(thousand))...}) {
        text = text.substr(text.find(" = {") + 4);
        for (const std::string_view value : Split(text.substr(0, text.find('}')), ',')) {
            if (!Trim(value).starts_with('(')) // skip text like "(game::Side)7": the enumeration has no value 7
            {
                // Tables may use the name or the number: "game::Side::Left" with number 0 adds
                // "Left" and "0".
                words.emplace(value.substr(value.rfind(':') + 1));
                words.insert(std::to_string(number));
            }
            // Count skipped values too, or all later names would get wrong numbers.
            ++number;
        }
    }
    return words;
}

NameSet FormIds()
{
    NameSet words;
    // Tries each number, because FormName gives an empty name for those without a form. Forms with
    // an id of 1000 or more would not be found.
    for (int id = 0; id < 1000; ++id) {
        if (const std::string name = FormName(UIFormId(id)); !name.empty()) words.insert({name, std::to_string(id)});
    }
    return words;
}

// Runs the game's own registration on a temporary list, so a newly registered class is accepted
// without a change here.
template <void (*Register)(EntityClasses&)>
NameSet ClassNames()
{
    EntityClasses classes;
    Register(classes);
    const auto names = classes.Names();
    return {names.begin(), names.end()};
}

NameSet ItemEffects()
{
    NameSet words;
    for (const ItemEffect& effect : ItemEffect::All()) words.emplace(effect.EntityLogic);
    return words;
}

// Maps a word in a rule to the function that collects its names, which runs only when the names
// are needed. A number after an enumeration starts a range of 1000: BuffType covers 0 to 999,
// 10000 to 11999 and 20000 to 20999. A value outside these ranges would be reported as unknown, so
// a new block of numbers needs another entry.
const std::map<std::string, NameSet (*)(), std::less<>> NamesInCode{
    {"AirDrop", ClassNames<RegisterAirDrops>},
    {"AirDropItemTypeEnum", Values<AirDropItemTypeEnum, 0>},
    {"BuffCategory", Values<BuffCategory, 0>},
    {"BuffType", Values<BuffType, 0, 10000, 11000, 20000>},
    {"DailyMissionType", Values<DailyMissionType, 0>},
    {"Enemy", ClassNames<RegisterEnemies>},
    {"EnemyType", Values<EnemyType, 0>},
    {"FunctionEnum", Values<FunctionEnum, 0>},
    {"FunctionLevelEnum", Values<FunctionLevelEnum, 0>},
    {"GoodsKind", Values<GoodsKind, 0>},
    {"ItemEffect", ItemEffects},
    {"ItemTypeEnum", Values<ItemTypeEnum, 0>},
    {"MenuPanelIndexEnum", Values<MenuPanelIndexEnum, 0>},
    {"NewGuideType", Values<NewGuideType, 0>},
    {"PropGetWayEnum", Values<PropGetWayEnum, 0>},
    {"RelicTalentTypeEnum", Values<RelicTalentTypeEnum, 40000>},
    {"SurviveWayTaskEnum", Values<SurviveWayTaskEnum, 0>},
    {"TalentTypeEnum", Values<TalentTypeEnum, 0>},
    {"TaskEnum", Values<TaskEnum, 0>},
    {"UIFormId", FormIds},
    {"UIGroup", [] { return NameSet(Forms::Groups.begin(), Forms::Groups.end()); }},
    {"VipPrevilegeEnum", Values<VipPrevilegeEnum, 0>},
};

// ---- Rules of columns

// Splits a text, but not inside brackets: at " or ", "a or [b, c or d]" has two pieces.
std::vector<std::string_view> SplitOutsideBrackets(std::string_view text, std::string_view separator)
{
    std::vector<std::string_view> pieces;
    int depth = 0;
    size_t begin = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        // Update the depth first, so that a separator is ignored from the opening bracket up to
        // the closing one.
        depth += (text[at] == '[') - (text[at] == ']');
        if (depth > 0 || !text.substr(at).starts_with(separator)) continue;
        pieces.push_back(text.substr(begin, at - begin));
        begin = at + separator.size();
    }
    pieces.push_back(text.substr(begin));
    return pieces;
}

// The word must not be empty, because its first character is read.
bool IsLiteral(std::string_view word) { return word.starts_with('\'') || std::isdigit(uint8_t(word[0])); }

bool MatchesLiteral(std::string_view word, std::string_view value) // `word`: a literal such as 'OpenForm', 1 or 1-3
{
    if (word.starts_with('\'')) return word.substr(1, word.size() - 2) == value;
    // A single number has the same first and last piece, so 1 works like the range 1-1. The range
    // 1-3 accepts 2 but not 4, and a value that is no number never matches.
    const auto ends = Split(word, '-');
    const auto number = ReadNumber<int>(value);
    return number && *number >= ToInt(ends.front()) && *number <= ToInt(ends.back());
}

std::string TextOf(const Json& value) // returns a value as it is written in a table
{
    if (value.Kind == engine::JsonKind::List)
        return "[" + Join(value.Members, ",", [](const auto& item) { return TextOf(item.second); }) + "]";
    // Without ".0", a decimal value 3.0 equals the literal 3 and the id "3".
    return value.Text.ends_with(".0") ? value.Text.substr(0, value.Text.size() - 2) : value.Text;
}

class References {
public:
    explicit References(Job& job) : m_Job(job), m_Texts(ReadTextKeys(job))
    {
        // Stored as text, because they are compared with the text of cells and searched for in
        // file names.
        for (const int hero : ReadQuietly<GameConfigInfo>(job, "config/game.json").ROLE_LIST_NOT_USE)
            m_HiddenHeroes.insert(std::to_string(hero));
    }

    void CheckAll()
    {
        // A set, so that a table which has a file and is also derived is checked once.
        NameSet tables;
        for (const std::string& file : m_Job.List("tables", ".tsv")) tables.insert(Stem(file));
        for (const DerivedTable& made : DerivedTables) tables.insert(made.Name);
        for (const std::string& table : tables) Check(table);
    }

private:
    // Both lists have the same order once the values are filled: Values[i] belongs to All[i].
    struct Rows {
        std::vector<TableRow> All;
        std::vector<Json> Values; // the values of each row; empty until they are needed
        bool IsComplete = true;   // false: some rows are unreadable, so do not report missing ids
    };
    struct AcceptedNames {
        // The {0} stays in this text until a value is rejected and takes its place.
        std::string ErrorText; // a text for messages, such as "no row {0} in MonsterSkill"
        NameSet All;
        // If false, names may be missing from the set, so FindErrorInWord accepts every value.
        bool IsComplete = true;
    };

    void Check(const std::string& table)
    {
        const auto row = MakeRow(table);
        if (!row) return;
        std::vector<Column> columns = ColumnsOf(*row);
        std::erase_if(columns, [](const Column& column) { return column.AcceptedValues.empty(); });
        if (columns.empty()) return;
        // Checking a column can load more tables into m_Tables. This reference stays valid because
        // a std::map does not move its entries.
        const Rows& rows = RowsOf(table, true);
        for (size_t i = 0; i < rows.All.size(); ++i) {
            if (rows.All[i].IsBroken) continue;
            // IsForThisRow and FillPlaceholders read other columns of the row through this
            // pointer.
            m_Row = &rows.Values[i];
            for (const Column& column : columns) {
                const Json* value = m_Row->Find(column.Name);
                if (value) CheckColumn(table, rows.All[i], column, *value);
            }
        }
    }
    void CheckColumn(const std::string& table, const TableRow& row, const Column& column, const Json& value)
    {
        std::string_view rule = column.AcceptedValues;
        // A rule such as "3 of Item" demands three entries. A rule such as "1-3" also begins with
        // a digit but has no " of ", so it stays a literal.
        if (const size_t of = rule.find(" of "); std::isdigit(uint8_t(rule[0])) && of != rule.npos) {
            const int count = ToInt(rule.substr(0, of)), given = int(value.Members.size());
            if (given != count)
                Report(table, row, Format("{0}: {1} entries; expected {2}", column.Name, given, count));
            // A wrong count does not end the check: the entries are still compared with the rest
            // of the rule.
            rule.remove_prefix(of + 4);
        }
        // A rule with brackets describes whole lists, others describe single values. For
        // [[1,2],[3,4]] the first kind gets [1,2] and [3,4], the second gets 1, 2, 3 and 4.
        ForEachValue(value, rule.find('[') != rule.npos, [&](const Json& one) {
            const std::string error = FindError(rule, one);
            if (!error.empty()) Report(table, row, column.Name + ": " + error);
        });
    }
    void Report(const std::string& table, const TableRow& row, const std::string& text)
    {
        const std::string own = Format("tables/{0}.tsv", table);
        // One line of another file can make many rows with the same error. Report only the first one.
        if (!row.Line && !m_Reported.insert(table + text).second) return;
        // A row with a line is reported in the table's own file if there is one. Without a line,
        // the message names the table and the id, so that the row can still be found.
        m_Job.Error(row.Line && m_Job.Has(own) ? own : FileOf(table), row.Line,
                    row.Line ? text : Format("{0} {1}: {2}", table, row.Row->Id, text));
    }

    // Calls `call` for each single value in nested lists. `isShape`: calls it for each innermost list instead.
    template <class F>
    static void ForEachValue(const Json& value, bool isShape, F call)
    {
        const bool isList = value.Kind == engine::JsonKind::List;
        // An empty list is passed on as a whole, so that the rule "none" can accept it. Whether a
        // list is an innermost one is decided by its first entry.
        if (!isList || value.Members.empty() || (isShape && value.Members[0].second.Kind != engine::JsonKind::List))
            return call(value);
        for (const auto& [name, item] : value.Members) ForEachValue(item, isShape, call);
    }

    // Returns what is wrong with a value. "": valid.
    std::string FindError(std::string_view rule, const Json& value)
    {
        // Each part joined by "and" must accept the value; the first error is returned. Within a
        // part, one alternative is enough.
        for (const std::string_view all : SplitOutsideBrackets(rule, " and ")) {
            // This general message remains if no alternative gives a better one, also when none of
            // them applies to this row.
            std::string error = Format("{0}: {1} was expected", TextOf(value), all);
            bool isFirst = true;
            for (std::string_view alternative : SplitOutsideBrackets(all, " or ")) {
                if (!IsForThisRow(alternative)) continue;
                if (alternative.starts_with('[')) {
                    const auto items = SplitOutsideBrackets(alternative.substr(1, alternative.size() - 2), ", ");
                    // The first shape that fits decides, even if it then finds an error. Later
                    // alternatives are not tried, so a more specific shape must stand before a
                    // general one.
                    if (!MatchesShape(items, value)) continue;
                    error = FindErrorInList(items, value);
                    break;
                }
                const std::string reason = FindErrorInWord(alternative, TextOf(value));
                if (reason.empty()) {
                    error = "";
                    break;
                }
                // The first alternative that is neither a literal nor "none" gives the message.
                // For "none or Item", an unknown id is thus reported as a missing row of Item,
                // with a suggestion.
                if (!IsLiteral(alternative) && alternative != "none" && std::exchange(isFirst, false)) error = reason;
            }
            if (!error.empty()) return error;
        }
        return "";
    }

    // Checks the condition of a rule like "RechargeType=Chest […]" for the current row, and removes it from the rule.
    bool IsForThisRow(std::string_view& rule) const
    {
        const size_t equals = rule.find('='), blank = rule.find(' ');
        // An equals sign after the first blank belongs to the rest of the rule and is no
        // condition.
        if (equals == rule.npos || equals > blank) return true;
        const Json* value = m_Row->Find(rule.substr(0, equals));
        // If the row has no such column, the condition is not met.
        const bool isIt = value && TextOf(*value) == rule.substr(equals + 1, blank - equals - 1);
        rule.remove_prefix(blank + 1);
        return isIt;
    }

    static bool MatchesShape(const std::vector<std::string_view>& items, const Json& value)
    {
        // With "..." at the end, more entries may follow: [Item, count, ...] fits lists of two or
        // more entries.
        const bool isOpen = items.back() == "...";
        const size_t min = items.size() - isOpen, size = value.Members.size();
        if (size < min || (size > min && !isOpen)) return false;
        for (size_t i = 0; i < min; ++i) {
            // Only literals help to choose the shape. A wrong value elsewhere must not rule it
            // out, so that FindErrorInList can report the exact mistake.
            if (IsLiteral(items[i]) && !MatchesLiteral(items[i], TextOf(value.Members[i].second))) return false;
        }
        return true;
    }
    std::string FindErrorInList(const std::vector<std::string_view>& items, const Json& value)
    {
        // An entry at the place of "..." passes, because that word has no limit, and entries after
        // it are not visited.
        for (size_t i = 0; i < items.size() && i < value.Members.size(); ++i) {
            const std::string text = TextOf(value.Members[i].second);
            // Entries have full rules of their own, so they can contain alternatives and further
            // lists.
            std::string error = FindError(items[i], value.Members[i].second);
            if (error.empty()) error = FindHiddenHero(items[i], text);
            if (!error.empty()) return error;
        }
        return "";
    }

    std::string FindErrorInWord(std::string_view word, const std::string& value)
    {
        if (word == "none") {
            // Any negative value counts as none, not just -1.
            const bool isNone = value.empty() || value == "0" || value == "[]" || value.starts_with('-');
            return isNone ? "" : "none was expected";
        }
        if (IsLiteral(word)) return MatchesLiteral(word, value) ? "" : Format("{0} was expected", word);
        if (word.find('{') != word.npos) {
            const std::string name = FillPlaceholders(std::string(word), value);
            // The rule's form decides what the filled name means: without a slash it is the key of
            // a text, with a slash a picture, and with a slash and a dot a file.
            if (word.find('/') == word.npos)
                return m_Texts.contains(name) ? ""
                                              : Format("there is no text {0}", name) + SuggestName(name, m_Texts);
            // Pictures and files whose names contain the id of a hidden hero may be missing.
            const auto isFor = [&name](const std::string& hero) { return name.find(hero) != name.npos; };
            if (std::any_of(m_HiddenHeroes.begin(), m_HiddenHeroes.end(), isFor)) return "";
            // Look for the dot in the rule and not in the filled name, because a value could
            // contain a dot itself.
            if (word.find('.') == word.npos) return FindErrorInPicture(name);
            if (FileExists(name)) return "";
            // Suggest only files from the same folder with the same extension.
            const auto files = m_Job.List(name.substr(0, name.rfind('/')), name.substr(name.rfind('.')));
            return "there is no " + name + SuggestName(name, files, Stem(name).size());
        }
        // Words in lower case describe numbers, those with a capital name a set of accepted names.
        if (!std::isupper(uint8_t(word[0]))) return FindErrorInNumber(word, value);
        const AcceptedNames& named = NamesOf(word);
        return named.All.contains(value) || !named.IsComplete
                   ? ""
                   : Format(named.ErrorText, value) + SuggestName(value, named.All);
    }
    // Checks `value` against the rule `word`, such as "seconds>0". Returns the error; "": no error.
    static std::string FindErrorInNumber(std::string_view word, const std::string& value)
    {
        const size_t above = word.find('>');
        // Without a limit the word only describes the column, and each value is accepted.
        if (above == word.npos) return "";
        const auto number = ReadNumber<float>(value);
        // The limit itself is not accepted: "seconds>0" rejects 0, and also text that is no
        // number.
        return number && *number > ToFloat(word.substr(above + 1)) ? ""
                                                                   : Format("{0}: {1} was expected", value, word);
    }
    std::string FindErrorInPicture(const std::string& address)
    {
        const size_t slash = address.find('/');
        const std::string package = address.substr(0, slash), name = address.substr(slash + 1);
        // The names of a package are collected once, at its first picture. The package is the part
        // before the first slash; the name may contain more slashes.
        const auto [known, isNew] = m_Pictures.try_emplace(package);
        if (isNew) known->second = PictureNames(m_Job, package);
        return known->second.contains(name)
                   ? ""
                   : Format("there is no picture {0}", address) + SuggestName(name, known->second);
    }
    bool FileExists(const std::string& file) const // ignores a weapon's star level: all levels share one file
    {
        const std::string first = file.starts_with("objects/Weapon/") ? WithoutStars(Stem(file)) : Stem(file);
        // For other files both names are the same, so the path stays as it is.
        return m_Job.Has(Replace(file, Stem(file), first));
    }
    std::string FillPlaceholders(std::string text, const std::string& value) const
    {
        // This must come first, because the loop below would take {0} for a column named "0".
        text = Replace(std::move(text), "{0}", value);
        for (size_t open; (open = text.find('{')) != text.npos;) {
            const size_t close = text.find('}', open);
            const Json* other = m_Row->Find(text.substr(open + 1, close - open - 1));
            // An unknown column becomes "?", which then shows up in the name in the error message.
            text.replace(open, close + 1 - open, other ? TextOf(*other) : "?");
        }
        return text;
    }

    // Returns an error if a list gives or lends a hero whom players must not meet yet, or fragments of this hero.
    std::string FindHiddenHero(std::string_view word, const std::string& value) const
    {
        // An item with five digits belongs to the hero in its first four: 10052 is checked as hero
        // 1005. Other values are compared as they are.
        const std::string hero = word == "Item" && value.size() == 5 ? value.substr(0, 4) : value;
        const bool isHis = (word == "Item" || word == "NewRoleBase") && m_HiddenHeroes.contains(hero);
        return isHis ? Format("hero {0} is not allowed: ROLE_LIST_NOT_USE contains this hero", hero) : "";
    }

    const Rows& RowsOf(const std::string& table, bool withValues)
    {
        const auto [entry, isNew] = m_Tables.try_emplace(table);
        Rows& rows = entry->second;
        if (isNew) {
            try {
                rows.All = ReadRows(m_Job, table);
            } catch (const std::exception&) { // the table's own job reports this error
                // The list of rows stays empty, and references to this table are not reported as
                // missing.
                rows.IsComplete = false;
            }
        }
        // Rows and values are filled separately: a table that was first read for its ids gets its
        // values when a rule needs one of its columns.
        if (withValues && rows.Values.empty()) {
            // Writing each row as JSON and parsing it again lets columns be found by name. Broken
            // rows are included, so that the indexes of both lists still agree.
            for (const TableRow& row : rows.All) rows.Values.push_back(ParseJson(WriteContentJson(*row.Row)));
        }
        return rows;
    }

    NameSet Forms()
    {
        NameSet forms;
        for (const std::string& file : m_Job.List("ui", ".xml")) {
            // another job reports these errors
            const auto ignore = [](const gui::FileLocation&, const std::string&) {};
            for (const gui::Element& element : gui::ReadElements(file, m_Job.Read(file), ignore).Children) {
                // Only elements at the top of a file are forms here; nested ones are not searched.
                if (element.Tag == "form") forms.emplace(element.Get("name"));
            }
        }
        return forms;
    }

    const AcceptedNames& NamesOf(std::string_view word) // `word`: "EnemyType", "MonsterSkill" or "Plot.PlotGroup"
    {
        const auto [entry, isNew] = m_Named.try_emplace(std::string(word));
        AcceptedNames& named = entry->second;
        if (!isNew) return named;
        // Names from the code come first, so a word that is also the name of a table means the
        // names from the code.
        if (const auto known = NamesInCode.find(word); known != NamesInCode.end()) {
            // Passing "{0}" as an argument keeps a placeholder for the value: EnemyType gives
            // "there is no EnemyType {0}".
            named = {Format("there is no {0} {1}", word, "{0}"), known->second()};
            return named;
        }
        if (word == "Form") return named = {"there is no form {0} in ui/", Forms()};
        // "Plot.PlotGroup" accepts the values in column PlotGroup of table Plot, while "Plot"
        // alone accepts the ids of its rows.
        const auto parts = Split(word, '.');
        const std::string table(parts[0]);
        if (!MakeRow(table))
            Fail("the rule of a column names {0}, which is neither a table nor a name from the code", word);
        if (!m_Job.Has(FileOf(table))) m_Job.Error(FileOf(table), 0, "the file is missing");
        const Rows& rows = RowsOf(table, parts.size() > 1);
        // If the file is missing, that one error is enough, so the values that refer to it are not
        // reported as well.
        named.IsComplete = rows.IsComplete && m_Job.Has(FileOf(table));
        named.ErrorText =
            parts.size() > 1 ? Format("no {0} in {1}", "{0}", word) : Format("no row {0} in {1}", "{0}", word);
        for (size_t i = 0; i < rows.All.size(); ++i) {
            const Json* value = parts.size() > 1 ? rows.Values[i].Find(parts[1]) : nullptr;
            if (parts.size() > 1 && !value) Fail("the rule of a column names {0}, but there is no such column", word);
            named.All.insert(value ? TextOf(*value) : std::to_string(rows.All[i].Row->Id));
            // A broken row makes the set incomplete if a column is needed or if its id is 0.
            // Otherwise its id is known, and the set can still be relied on.
            named.IsComplete &= !rows.All[i].IsBroken || !(value || rows.All[i].Row->Id == 0);
        }
        return named;
    }

    Job& m_Job;
    const TextKeys m_Texts;
    NameSet m_HiddenHeroes; // ids of heroes whom players must not meet yet
    // Table and text of errors in rows without a line, see Report.
    std::set<std::string> m_Reported;
    std::map<std::string, Rows> m_Tables;
    std::map<std::string, AcceptedNames, std::less<>> m_Named;
    std::map<std::string, NameSet> m_Pictures; // names of pictures by package
    // Points into the values of a table in m_Tables, which are filled once and then not changed.
    const Json* m_Row = nullptr;               // the row that is being checked
};

}

void CheckReferences(Job& job) { References(job).CheckAll(); }

// Returns one line for each word in NamesInCode, with all names and numbers that a cell may
// contain for it.
std::string ListNames()
{
    std::string list;
    for (const auto& [word, names] : NamesInCode) list += Format("{0}: {1}\n", word, Join(names(), " "));
    return list;
}

}
