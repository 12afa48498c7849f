#include "game/save/save_notice.h"

#include "engine/app/app.h"
#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/dialogs.h"
#include "game/core/form_ids.h"
#include "game/core/names.h"
#include "game/save/db_service.h"

namespace game {

SaveNotice::SaveNotice() { The<DBService>().SetFolder(engine::TheApp().Options().DataFolder); }
SaveNotice::~SaveNotice() { The<DBService>().SaveWaiting(); }

void SaveNotice::Init()
{
    m_Scope.On<engine::FormOpened>([this](const engine::FormOpened& event) {
        if (event.Id == int(UIFormId::MenuForm)) m_IsWarningDue = true;
    });
}

static void Tell(const std::string& content)
{
    Confirm({.PanelStatus = 1, .Title = engine::Text("text_settings_title_prompt"), .Content = content});
}

void SaveNotice::Tick()
{
    const auto& forms = The<engine::Forms>();
    const UIFormId dialog = UIFormId::CommonConfirmTipsForm;
    if (!forms.Find(UIFormId::MenuForm) || forms.Find(dialog) || forms.IsComing(dialog)) return;
    if (const auto damaged = The<DBService>().TakeDamaged(); !damaged.empty()) {
        std::vector<std::string> lost;
        for (const DamagedModule& one : damaged) {
            if (!one.HasCopy) lost.push_back(engine::Text("text_save_part_" + one.Module));
        }
        Tell(lost.empty() ? engine::Text("text_save_copy")
                          : engine::Text("text_save_lost", engine::Join(lost, ", ")));
    } else if (m_IsWarningDue && !The<DBService>().SaveWaiting()) {
        m_IsWarningDue = false;
        Tell(engine::Text("text_save_unwritten"));
    }
}

}
