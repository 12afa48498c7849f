/*
 * Plays chapter battles in a single run and photographs what turns up on the way. The game's frame
 * callback calls the album, where form events and a periodic look at the battle put names with a
 * due time into one map. Names whose time has come together share one picture and one line of the
 * list. A set of known keys keeps a thing from being scheduled twice, but a page that is hidden
 * when its time comes is forgotten, so that its next opening counts again.
 */
#include "balance/album.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"
#include "engine/gui/widget.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/form_ids.h"
#include "game/data/rows/progress.h"
#include "game/lobby/chapter_manager.h"
#include "game/save/views/role_view.h"
#include "players/game.h"
#include "players/runs.h"
#include "players/stages.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>
#include <set>

using engine::The;

namespace {

constexpr const char* Folder = "build/album";

class Album {
public:
    Album()
    {
        std::filesystem::remove_all(Folder);
        // Must come before the list is opened, because fopen creates no folders.
        std::filesystem::create_directories(Folder);
        m_List = std::fopen((std::string(Folder) + "/list.txt").c_str(), "w");
    }
    ~Album() { std::fclose(m_List); }

    // Called in each frame. Takes a picture of each new page, stage, enemy or hero a moment after it appears.
    void TakeDuePictures()
    {
        // std::exchange returns the old value, so only the first call subscribes. The handler
        // keeps `this`, so the album must not be moved or copied.
        if (!std::exchange(m_IsListening, true))
            m_Scope.On<engine::FormOpened>([this](const engine::FormOpened& event) {
                // Key and name are equal for forms. TakeDuePictures relies on this when it removes
                // a page from m_Known by the name found in m_Due.
                if (event.Form && !IsBackground(event.Id)) ScheduleOnce(event.Form->Name(), event.Form->Name(), 1.4f);
            });
        // The && stops early outside chapter battles, so m_Frames counts battle frames only, and
        // every 15th of them looks for fighters.
        if (The<game::BattleManager>().IsInBattle(game::BattleModeEnum::CHAPTER) && ++m_Frames % 15 == 0)
            FindNewFighters();
        std::string due;
        const double now = The<engine::Clock>().RealTime();
        std::erase_if(m_Due, [&](const auto& item) {
            if (item.second > now) return false;
            // Page not visible any more: wait until it opens again.
            if (item.first.ends_with("Form") && !IsSeen(item.first)) {
                // Without this, ScheduleOnce would ignore the next opening, and the page would
                // never get its picture.
                m_Known.erase(item.first);
                return true;
            }
            due += (due.empty() ? "" : ", ") + item.first;
            return true;
        });
        if (!due.empty()) Take(due);
    }

private:
    static bool IsBackground(int form) // forms that are always open
    {
        using enum game::UIFormId;
        const std::set<game::UIFormId> all{IpadMaskForm,        MaskForm,  CloudAnimForm, InfoTipForm, TipsForm,
                                           PropCollectAnimForm, BattleForm};
        return all.contains(game::UIFormId(form));
    }
    static bool IsSeen(const std::string& name)
    {
        // A window does not cover itself, hence the comparison of names.
        for (const char* window : {"CommonGetRewardForm", "CommonConfirmTipsForm"})
            if (name != window && IsShown(window)) return false; // the form is covered
        return IsShown(name);
    }
    static bool IsShown(const std::string& name)
    {
        const auto forms = The<engine::Forms>().OpenedForms();
        return std::any_of(forms.begin(), forms.end(), [&](const engine::Form* form) {
            return form->Name() == name && form->RootWidget() && form->RootWidget()->IsShown();
        });
    }

    void ScheduleOnce(const std::string& key, const std::string& name, float seconds)
    {
        // Two keys with the same name share one entry in m_Due, and the later call sets its time.
        if (m_Known.insert(key).second) m_Due[name] = The<engine::Clock>().RealTime() + seconds;
    }

    void FindNewFighters()
    {
        constexpr float Near = 8; // metres from the leader within which enemies are photographed
        game::BattleModeBase& battle = The<game::BattleManager>().Battle();
        const auto heroes = battle.BattleRoleGroup().GetAllAliveRoles();
        // The search for enemies below starts from the first hero, so it needs at least one alive.
        if (heroes.empty()) return;
        const auto& stage = engine::Rows<game::DRChapterStage>().Get(The<game::ChapterManager>().GetCurrentStageId());
        // The key is the scene, not the stage: stages that share a scene get one picture, named
        // after the first of them.
        ScheduleOnce("street " + std::to_string(stage.SceneConfigId), "street of " + Title(stage.Id), 7);
        for (const game::RoleBase* hero : heroes)
            ScheduleOnce("hero " + std::to_string(hero->VORoleInfo().RoleId),
                         engine::Text(engine::Format("text_name_role_{0}", hero->VORoleInfo().RoleId)), 4);
        for (const game::Enemy* enemy :
             battle.BattleEnemyManager().GetEnemyBySight(heroes.front()->Object().Position(), Near)) {
            if (enemy->IsDead()) continue;
            const int id = enemy->GetEnemyData().TypeId;
            // The key is the type, so a crowd of the same enemy leads to one picture.
            ScheduleOnce("enemy " + std::to_string(id), engine::Text(engine::Format("text_name_monster_{0}", id)),
                         0.4f);
        }
    }

    void Take(const std::string& what)
    {
        // The count rises here, before the list line uses it, so that file and line carry the same
        // number.
        const std::string file = engine::Format("{0}/{1:000}.png", Folder, ++m_Count);
        engine::TheApp().SavePicture(file);
        const int stage = The<game::ChapterManager>().GetCurrentStageId();
        std::fprintf(m_List, "%03d  %-10s %s\n", m_Count, stage ? Title(stage).c_str() : "", what.c_str());
        // Written out at once, so that the list is complete up to this picture even if the run
        // breaks off.
        std::fflush(m_List);
    }

    std::FILE* m_List;
    engine::Scope m_Scope;
    // Keys stay here after their picture is taken; that is what prevents a second one.
    std::set<std::string> m_Known;
    std::map<std::string, double> m_Due; // name of what to photograph → time of the picture in seconds
    int m_Count = 0, m_Frames = 0;
    bool m_IsListening = false;
};

}

bool MakeAlbum(int last)
{
    std::vector<int> none;
    return PlayRuns<int>(1, none, [last](int, const auto&) {
        Game game(1, true, {.IsCareful = true, .TakesPictures = true});
        Album album;
        // The callback refers to the local album, so frames may run only while the album exists.
        game.EachFrame = [&album] { album.TakeDuePictures(); };
        bool hasLost = false;
        // Stage 0 ends the loop. For the same reason `last` = 0 matches no stage in here and means
        // playing on to the end.
        while (const int stage = game.ToNextBattle(hasLost)) {
            hasLost = !game.PlayFight(Tactic::StepsBack).Won;
            game.LeaveBattle();
            if (stage == last) break;
        }
    });
}
