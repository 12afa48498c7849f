#include "game/lobby/setting_form.h"

#include "engine/app/texts.h"
#include "game/core/dialogs.h"
#include "game/core/scene_events.h"
#include "game/core/setting_manager.h"
#include "game/sdk/sdk_component.h"

namespace game {

using engine::Language;
using engine::Text;

void SettingForm::Bind()
{
    auto& settings = The<SettingManager>();
    auto& sdk = The<SDKComponent>();
    const std::string panel = "window.settingPanel_1.";
    const auto button = [&](const char* name, int sound, std::function<void()> change) {
        Click(panel + name, sound, [this, change = std::move(change)] {
            change();
            Refresh();
        });
    };
    button("musicToggle", 40100, [&] { settings.SetMusicActive(!settings.IsMusicActive()); });
    button("musicEffToggle", 40101, [&] { settings.SetSoundActive(!settings.IsSoundActive()); });
    button("AdsTicket", 40100, [&] { settings.SetAdsTicketSetting(!settings.GetAdsTicketSetting()); });
    button("fpsBtnHigh", 40102, [&] { settings.SetFrameRateMode(2); });
    button("fpsBtnLow", 40102, [&] { settings.SetFrameRateMode(1); });
    button("sdBtnHigh", 40104, [&] { settings.SetQualityLevel(2); });
    button("sdBtnLow", 40104, [&] { settings.SetQualityLevel(1); });
    Click(panel + "advice", [&] { sdk.ProblemFeedback(); });
    Click(panel + "privacy", [&] { sdk.PrivacyPolicy(); });
    Click(panel + "agreement", [&] { sdk.UserAgreement(); });
    Click(panel + "moregames", [&] { sdk.MoreGame(); });

    m_Languages = &Panel<ChangeLanguagePanel>("changeLanguagePanel");
    Click(panel + "changeLanguage", 10001, [this] { m_Languages->Open(); });
}

void SettingForm::Opened()
{
    m_Languages->SetVisible(false);
    At("window.settingPanel_1.version").SetText("Version:" + The<SettingManager>().GetGameVersion());
}

void SettingForm::Refresh()
{
    const auto& settings = The<SettingManager>();
    Widget& panel = At("window.settingPanel_1");
    panel.SetPage("music", settings.IsMusicActive());
    panel.SetPage("sound", settings.IsSoundActive());
    panel.SetPage("ticket", settings.GetAdsTicketSetting());
    panel.SetPage("frame", settings.GetFrameRateMode() != 2);
    panel.SetPage("sd", settings.GetQualityLevel() != 2);
}

void SettingForm::Closed() { PlayUISound(40110); }

void ChangeLanguagePanel::Bind()
{
    Click("bg", [this] { SetVisible(false); });
}

void ChangeLanguagePanel::Open()
{
    static constexpr Language languages[] = {Language::English, Language::ChineseSimplified,
                                             Language::ChineseTraditional};
    SetVisible(true);
    Root().PlayAll("OpenAni");
    At("panel.list").SetCells(int(std::size(languages)), [](int i, Widget& cell) {
        const Language language = languages[i];
        const std::string name = Text("text_settings_language_" + std::to_string(int(language)));
        const bool isCurrent = The<SettingManager>().GetLanguage() == language;
        cell.At("content").SetText(name);
        cell.SetPage(isCurrent);
        cell.OnClick([language, name, isCurrent] {
            if (isCurrent) return;
            Confirm({.ConfirmCallBack =
                         [language] {
                             The<SettingManager>().SetLanguage(language);
                             Fire(ShutdownRequest{ShutdownType::Restart});
                         },
                     .Title = Text("text_settings_title_prompt"),
                     .Content = Text("text_settings_language_info", name),
                     .CancelText = Text("text_trial_Cancel"),
                     .OkText = Text("text_trial_Sure")});
        });
    });
}

}
