/*
 * Decides when the player hears about saves that could not be read or written. The constructor
 * prepares the save service before loading starts. Opening the menu form then marks loading as
 * successful and arms one warning about failed writes. Tick retries unsaved modules and shows one
 * dialog at a time, damaged saves before failed writes.
 */
#include "game/save/save_notice.h"

#include "engine/app/app.h"
#include "engine/app/forms.h"
#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "game/core/dialogs.h"
#include "game/core/engine_names.h"
#include "game/core/form_ids.h"
#include "game/save/db_service.h"

namespace game {

// Setting: names of the modules that had a file in the last run. If a file is missing now, it was lost.
static constexpr const char* SavedModules = "Saves";

SaveNotice::SaveNotice()
{
    auto& service = The<DBService>();
    service.SetFolder(engine::TheApp().Options().DataFolder);
    service.KeepCopies(true);
    service.ExpectModules(The<engine::Settings>().Get(SavedModules, ""));
}
SaveNotice::~SaveNotice() { The<DBService>().SaveUnsaved(); }

void SaveNotice::Init()
{
    m_Scope.On<engine::FormOpened>([this](const engine::FormOpened& event) {
        if (event.Id != int(UIFormId::MenuForm)) return;
        m_IsWarningDue = true;
        The<DBService>().KeepCopies(false); // the loaded saves were usable, so new saves may replace the copies
        // The names are stored only once the menu is reached, so a run that ends earlier leaves
        // the previous list in place.
        The<engine::Settings>().Set(SavedModules, The<DBService>().Modules());
    });
}

static void ShowNotice(const std::string& content)
{
    Confirm({.PanelStatus = ConfirmTipsFormData::OneButton,
             .Title = engine::Text("text_settings_title_prompt"),
             .Content = content,
             .BackKeyAnswer = ConfirmTipsFormData::Later});
}

void SaveNotice::Tick()
{
    // Comes before the early return below, so writing is retried while the menu is closed too.
    const bool isSaved = The<DBService>().SaveUnsaved(); // called each second: tries again to write unsaved modules
    const auto& forms = The<engine::Forms>();
    const UIFormId dialog = UIFormId::CommonConfirmTipsForm;
    // A dialog that is still pending counts as open. Returning before TakeDamaged keeps the damage
    // with the service until a dialog can show it.
    if (!forms.Find(UIFormId::MenuForm) || forms.Find(dialog) || forms.IsPending(dialog)) return;
    if (const auto damaged = The<DBService>().TakeDamaged(); !damaged.empty()) {
        std::vector<std::string> lost;
        for (const DamagedModule& module : damaged) {
            // Only modules without a copy are named: with two damaged modules of which one has a
            // copy, the notice lists the other one alone.
            if (!module.HasCopy) lost.push_back(engine::Text("text_save_part_" + module.Module));
        }
        ShowNotice(lost.empty() ? engine::Text("text_save_copy")
                                : engine::Text("text_save_lost", engine::Join(lost, ", ")));
    } else if (m_IsWarningDue && !isSaved) {
        m_IsWarningDue = false;
        const bool isForeign = The<DBService>().HasForeignSaves();
        ShowNotice(engine::Text(isForeign ? "text_save_foreign" : "text_save_unwritten"));
    }
}

}
