#include "game/save/save_notice.h"

#include "engine/app/app.h"
#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/core/dialogs.h"
#include "game/core/form_ids.h"
#include "game/save/db_service.h"

namespace game {

SaveNotice::SaveNotice() { The<DBService>().SetFolder(engine::TheApp().Options().DataFolder); }
SaveNotice::~SaveNotice() { The<DBService>().SaveWaiting(); }

void SaveNotice::Init()
{
    m_Scope.On<engine::FormOpened>([](const engine::FormOpened& event) {
        if (event.Id != int(UIFormId::MenuForm)) return;
        const auto damaged = The<DBService>().TakeDamaged();
        if (damaged.empty()) return;
        ConfirmTipsFormData notice;
        notice.PanelStatus = 1;
        notice.Title = engine::Text("text_settings_title_prompt");
        notice.Content = engine::Text("text_save_damaged", engine::Join(damaged, ", "));
        Confirm(std::move(notice));
    });
}

void SaveNotice::Tick()
{
    if (!The<DBService>().TakeUnwritten().empty()) CommonUtility::FlyUIText(engine::Text("text_save_unwritten"));
}

}
