/*
 * Runs the settings window with its panels for language and cloud saves, and some separate pages
 * for gift codes and languages. Switches write straight to SettingManager or TestComponent, and
 * Refresh then reads the state back, so the widgets hold no copy of it. The main panel opens the
 * other two through callbacks that SettingForm installs. Both ways of choosing a language end in
 * RestartIn, which stores the choice and requests a restart.
 */
#include "game/lobby/setting_form.h"

#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/dialogs.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/core/setting_keys.h"
#include "game/core/setting_manager.h"
#include "game/core/test_component.h"
#include "game/meta/items/player_manager.h"
#include "game/sdk/cloud_archive.h"
#include "game/sdk/sdk_component.h"
#include "game/sdk/talvora.h"

namespace game {

constexpr UISoundId SoundToggleSound = 40101;
constexpr UISoundId FrameRateSound = 40102;
constexpr UISoundId QualitySound = 40104;
constexpr UISoundId CloseSettingsSound = 40110;

using engine::Language;
using engine::Text;

void SettingForm::Bind()
{
    auto& panel = Panel<SettingPanel>("window.settingPanel");
    m_ChangeLanguagePanel = &Panel<ChangeLanguagePanel>("changeLanguagePanel");
    m_ArchivePanel = &Panel<ArchivePanel>("archivePanel");
    // SettingPanel knows nothing of its sibling panels; the form, which owns the widgets of all
    // three, connects them.
    panel.SwitchLanguage = [this] { m_ChangeLanguagePanel->Open(); };
    panel.OpenArchivePanel = [this] { m_ArchivePanel->Open(); };
}

void SettingForm::OnOpened()
{
    Root().SetPage("panel", The<SDKComponent>().GetSettingPanel());
    // A panel may still have been open when the form was last closed.
    m_ChangeLanguagePanel->SetVisible(false);
    m_ArchivePanel->SetVisible(false);
}

void SettingForm::OnClosed() { PlayUISound(CloseSettingsSound); }

void SettingPanel::Bind()
{
    auto& settings = The<SettingManager>();
    // Wraps a change so that Refresh follows it and the pages show the new value. The changes run
    // on later clicks, after Bind has returned. Capturing with [&] works for them because
    // `settings` and `test` are references to long-lived objects; an ordinary local variable
    // captured this way would be gone by then.
    const auto bindSetting = [&](const char* name, int sound, std::function<void()> change) {
        BindClick(name, sound, [this, name, change = std::move(change)] {
            change();
            At(name).IgnoreDoubleTap();
            Refresh();
        });
    };
    bindSetting("musicToggle", UISounds::Toggle, [&] { settings.SetMusicActive(!settings.IsMusicActive()); });
    bindSetting("musicEffToggle", SoundToggleSound, [&] { settings.SetSoundActive(!settings.IsSoundActive()); });
    bindSetting("AdsTicket", UISounds::Toggle,
                [&] { settings.SetAdsTicketSetting(!settings.GetAdsTicketSetting()); });
    bindSetting("fpsBtnHigh", FrameRateSound, [&] { settings.SetFrameRateMode(SettingManager::AlwaysHigh); });
    bindSetting("fpsBtnLow", FrameRateSound, [&] {
        settings.SetFrameRateMode(SettingManager::HighInLobby);
        settings.MenuUseHeightRate_60(); // the lobby keeps the high frame rate; only battles run at the lower one
    });
    bindSetting("sdBtnHigh", QualitySound, [&] { settings.SetQualityLevel(SettingManager::FullQuality); });
    bindSetting("sdBtnLow", QualitySound, [&] {
        settings.SetQualityLevel(SettingManager::LessInBattle);
        settings.MenuUseHeightQuality(); // the lobby keeps the full quality; only battles are drawn in lower quality
    });
    BindClick("changeLanguage", UISounds::Click, [this] { SwitchLanguage(); });

    // The next two switches are for developers: they hide the effects of broken bodies and of blood.
    auto& test = The<Test::TestComponent>();
    bindSetting("test_1", UISounds::Toggle, [&] { test.IsIgnoreBodyEffect = !test.IsIgnoreBodyEffect; });
    bindSetting("test_2", UISounds::Toggle, [&] { test.IsIgnoreBloodEffect = !test.IsIgnoreBloodEffect; });
    BindClick("archive", UISounds::Click, [this] { OpenArchivePanel(); });
    BindClick("advice", UISounds::Click, [] { TalvoraAdvert::OpenFeedback(); });
    BindClick("privacy", UISounds::Click, [] { TalvoraAdvert::ShowPolicyPage(); });
    BindClick("agreement", UISounds::Click, [] { TalvoraAdvert::showUserPotocol(); });
    BindClick("moregames", UISounds::Click, [] { TalvoraAdvert::openPromotion(); });
}

// These texts do not depend on the switches, so they are set once per opening and not in Refresh,
// which runs after each change.
void SettingPanel::OnOpened()
{
    At("playerId").SetText(The<PlayerManager>().GetAPIUserId());
    At("version").SetText("Version: " + The<SettingManager>().GetGameVersion());
}

void SettingPanel::Refresh()
{
    const auto& settings = The<SettingManager>();
    Widget& panel = Root();
    panel.SetPage("music", settings.IsMusicActive());
    panel.SetPage("sound", settings.IsSoundActive());
    panel.SetPage("ticket", settings.GetAdsTicketSetting());
    // In "frame" and "sd", true selects the page of the lower choice, whereas in "music", "sound"
    // and "ticket" it means switched on.
    panel.SetPage("frame", settings.GetFrameRateMode() != SettingManager::AlwaysHigh);
    panel.SetPage("sd", settings.GetQualityLevel() != SettingManager::FullQuality);
    const auto& test = The<Test::TestComponent>();
    // The page follows IsTestData, while the two lines below show the state of the developers'
    // switches.
    panel.SetPage("tests", test.IsTestData);
    panel.At("test_1").SetPage(test.IsIgnoreBodyEffect);
    panel.At("test_2").SetPage(test.IsIgnoreBloodEffect);
}

void ArchivePanel::Bind()
{
    BindClick("bg", [this] { Close(); });
    BindClick("panel.close", [this] { Close(); });
    BindClick("panel.storage", [this] {
        // The panel closes without waiting for the upload. The callback captures nothing of the
        // panel, so it can report the result after that.
        The<CloudArchive>().UpLoadAllDbData([](bool isSaved) {
            CommonUtility::FlyUIText(Text(isSaved ? "text_Manualupload_success" : "text_Manualupload_fail"));
        });
        Close();
    });
    BindClick("panel.down", [this] {
        The<CloudArchive>().DownAllDbData();
        Close();
    });
}

void ChangeLanguagePanel::Bind()
{
    BindClick("bg", [this] { SetVisible(false); });
}

namespace {
constexpr auto& Languages = SettingManager::Languages;

// Builds the text key from the enum's number: the language with value 3 needs the text
// "text_settings_language_3". Renumbering Language would therefore mix up the names.
std::string NameOf(Language language) { return Text("text_settings_language_" + std::to_string(int(language))); }

void RestartIn(Language language)
{
    // The flag and the language must both be stored before the restart is requested.
    The<engine::Settings>().Set(Constant::Setting::IsLobbyResumed, true);
    The<SettingManager>().SetLanguage(language);
    Fire(ShutdownRequest{ShutdownType::Restart});
}
}

void ChangeLanguagePanel::Open()
{
    SetVisible(true);
    Root().PlayAll("OpenAni");
    // The cells are filled anew at each opening, so the `isCurrent` captured by the click handlers
    // matches the language in use.
    At("panel.list").SetCells(int(std::size(Languages)), [this](int i, Widget& cell) {
        const Language language = Languages[i];
        const bool isCurrent = The<SettingManager>().GetLanguage() == language;
        cell.At("content").SetText(NameOf(language));
        cell.SetPage(isCurrent);
        // A tap on the current language only hides the panel. Any other choice asks first, because
        // it restarts the game; the back key counts as a refusal.
        cell.OnClick([this, language, isCurrent] {
            if (isCurrent) return SetVisible(false);
            Confirm({.ConfirmCallBack = [language] { RestartIn(language); },
                     .Title = Text("text_settings_title_prompt"),
                     .Content = Text("text_settings_language_info", NameOf(language)),
                     .CancelText = Text("text_trial_Cancel"),
                     .OkText = Text("text_trial_Sure"),
                     .BackKeyAnswer = ConfirmTipsFormData::Cancel});
        });
    });
}

// ---- Pages that no button opens yet

void SettingGiftExchangeForm::Bind()
{
    BindCloseButton("window.btnClose");
    // Only shows the typed text in a floating message; nothing is redeemed here.
    BindClick("window.btnFix", UISounds::Click,
              [this] { CommonUtility::FlyUIText(Text("text_settings_gift_typed", At("window.input").Text())); });
}

void SettingGswitchLanguageForm::Bind() { BindCloseButton("window.btnReturn"); }

void SettingGswitchLanguageForm::Refresh()
{
    const Language current = The<SettingManager>().GetLanguage();
    At("window.languageList").SetCells(int(std::size(Languages)), [current](int i, Widget& cell) {
        const Language language = Languages[i];
        // If the current language is not in the list, the first entry is marked, so that one cell
        // is always selected.
        const bool isKnown = Contains(Languages, current);
        cell.At("title").SetText(NameOf(language));
        cell.SetPage(isKnown ? language == current : i == 0);
        // Nothing changes yet: the restart is handed to SettingTipsForm as a callback, together
        // with the name for its question.
        cell.OnClick([language] {
            The<engine::Forms>().Open(UIFormId::SettingTipsForm,
                                      SettingTipsFormData{[language] { RestartIn(language); }, NameOf(language)});
        });
    });
}

void SettingTipsForm::Bind()
{
    BindCloseButton("window.btnClose");
    BindClick("window.btnFix", UISounds::Click, [this] {
        // Copied before Close, so that the call below does not depend on the data of a form that
        // is already closed. An empty callback is skipped.
        const auto agreed = Need<SettingTipsFormData>().CallBack;
        Close();
        if (agreed) agreed();
    });
}

// Need is used without a check for missing data, so this form has to be opened with a
// SettingTipsFormData.
void SettingTipsForm::Refresh()
{
    At("window.content").SetText(Text("text_settings_language_ask", Need<SettingTipsFormData>().LanguageName));
}

}
