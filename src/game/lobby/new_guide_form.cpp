/*
 * Draws one guide step over another page and decides when that step ends. OnOpened prepares the
 * window, and Update then looks up the target by its path in each frame, because pages can open,
 * close or be covered meanwhile. A step ends through a click on the watched button, a touch, a
 * movement of the stick or a met condition, depending on its type. These ways all lead to
 * CompleteGuide, while closing the form without it makes the manager restart the lesson.
 * m_IsGuideComplete separates the two cases.
 */
#include "game/lobby/new_guide_form.h"

#include "engine/app/texts.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/core/asset_ids.h"
#include "game/core/form_ids.h"
#include "game/core/input_manager.h"

namespace game {

using enum NewGuideType;

namespace {

// Finds a widget by the name of its form and the names of its parents.
Widget* FindTarget(const Texts& path)
{
    // The first name selects the form and the rest is the path below its root. An unknown name or
    // a form that is not open gives null, which callers treat as no target.
    const auto id = path.empty() ? std::nullopt : FormByName(path[0]);
    const engine::Form* form = id ? The<engine::Forms>().Find(*id) : nullptr;
    return form ? form->RootWidget()->Find(engine::Join(std::span(path).subspan(1), ".")) : nullptr;
}

// Converts a position from the table, which assumes a screen of 6 : 13, to the height of this screen.
Vec2 GetAdapterPos(const Ints& position)
{
    constexpr float Authored = 6 / 13.f;
    if (position.size() < 2) return {};
    const Widget& screen = The<engine::Gui>().Root();
    // Only Y is scaled, and never enlarged. On a 1080 x 1920 screen the factor is (6/13) / 0.5625,
    // about 0.82, so Y 1000 becomes about 821; on taller screens it stays 1000.
    return {float(position[0]), float(position[1]) * std::min(1.f, Authored / (screen.Width() / screen.Height()))};
}

void SetTablePosition(Widget& widget, const Ints& position)
{
    const Vec2 point = GetAdapterPos(position);
    widget.SetX(point.X);
    widget.SetY(point.Y);
}

}

constexpr int SampleStep = 20001;

std::any NewGuideForm::Sample() { return NewGuideFormData{VONewGuideInfo(SampleStep)}; }

bool NewGuideForm::IsHard() const { return Guide().GuideType == HARD_CLICK || Guide().GuideType == HARD_LONG_TAP; }

void NewGuideForm::Bind()
{
    BindClick("tips1", [this] { CompleteGuide(); });
    BindClick("window.mask", [this] { Window().At("mask").Play("t2"); });
    BindClick("window.settings", UISounds::Settings, [] { The<engine::Forms>().Open(UIFormId::SettingForm); });
}

void NewGuideForm::OnOpened()
{
    m_ShownSeconds = 0;
    m_IsGuideComplete = m_HadTarget = false;
    // Makes WatchTarget register its click handler again, because OnClosed ended the previous
    // watch.
    m_WatchedButton = nullptr;
    The<InputManager>().Stick().OnMoveStart(m_Scope, [this] {
        if (Guide().GuideType == SPECIAL_GUIDE_2) CompleteGuide();
    });
    UpdateUI();
    Window().Play("t0");
    Window().Play("t1");
}

void NewGuideForm::UpdateUI()
{
    const VONewGuideInfo& guide = Guide();
    Root().SetPage(guide.GuideType == SPECIAL_GUIDE_1 ? 1 : guide.GuideType == SPECIAL_GUIDE_2 ? 2 : 0);
    Window().SetPage("CtrlRoleDirection", guide.DialogRoleDirection != guide.Unmirrored);
    // Page 1 hides: the mask for steps that are not hard, and the dialog for steps without one.
    Window().SetPage("CtrlMask", !IsHard());
    Window().SetPage("CtrlDialog", !guide.IsShowDialog);
    Window().At("dialogBox.content").SetText(engine::Text(guide.TextKey));
    Window().At("role.role").SetPicture(guide.DialogRoleIcon);
    // UpdateGuidePosition takes a hidden circle as the sign that its animations have not started
    // yet.
    Window().At("mask.pointCircle").SetVisible(false);
    Window().At("hand").SetVisible(false);
}

void NewGuideForm::Update(float, float realElapsed)
{
    constexpr float Timeout = 30; // seconds until the step is skipped; the player may lack the items for it
    const VONewGuideInfo& guide = Guide();
    auto& manager = The<NewGuideManager>();
    const auto& input = The<engine::Input>();
    if (manager.IsEnableGuide() && !manager.IsRunning(guide.Id)) { // other code has already completed the step
        // Set before Close, so that OnClosed does not report an interruption of a step that is
        // already done.
        m_IsGuideComplete = true;
        return Close();
    }
    m_ShownSeconds += realElapsed;
    const bool isTooLong = guide.GuideType == HARD_LONG_TAP && m_ShownSeconds > Timeout;
    WatchTarget();
    Widget* target = FindTarget(guide.GuideShowTargetPath);
    if (!target && m_HadTarget) { // the player has left the page with the guide's target
        // Closing without completion reaches Interrupt through OnClosed, and the lesson starts
        // again. After the timeout the step is completed instead, or a player who lacks the items
        // would be sent back again and again.
        if (!isTooLong) return Close();
        CompleteGuide();
        return manager.CheckResetGuide(); // also completes the next step if that step is only a hint
    }
    m_HadTarget = target;
    const bool isReachable = target && CanTouch(*target);
    // Hides the window while the target is missing or something lies over it. Steps without a
    // target path are always shown.
    Window().SetVisible(isReachable || guide.GuideShowTargetPath.empty());
    // in each frame, because the window can change its height
    SetTablePosition(Window().At("dialogBox"), guide.DialogPosition);
    SetTablePosition(Window().At("role"), guide.RolePosition);
    // While covered, the manager answers that no guide is running, although the step stays active.
    manager.SetCovered(!Window().IsVisible());
    if (isReachable && m_ShownSeconds >= guide.DelayShowTime) UpdateGuidePosition(*target);
    ShowSettingsButton();

    // Without a button to watch, the release of any touch ends a soft step.
    if (guide.GuideType == SOFT_CLICK && guide.GuideValidTargetPath.empty() && input.WasPointerReleased())
        return CompleteGuide();
    if (guide.GuideType != HARD_LONG_TAP) return;
    // After the timeout the mask goes, so the player can leave the page; the check above then
    // completes the step.
    if (isTooLong) Window().SetPage("CtrlMask", 1);
    if (input.WasPointerPressed()) Window().SetPage("CtrlDialog", 1);
    if (manager.CheckCompleteCondition(guide)) CompleteGuide();
}

// The settings for sound and language stay usable during each step.
void NewGuideForm::ShowSettingsButton()
{
    static const Texts path{"MenuForm", "main", "top", "top", "settingBtn"};
    Widget* settingsButton = IsHard() ? FindTarget(path) : nullptr;
    Widget& button = Window().At("settings");
    button.SetVisible(settingsButton && CanTouch(*settingsButton));
    if (settingsButton)
        button.SetMiddle(
            settingsButton->PointIn(Window(), {settingsButton->Width() / 2, settingsButton->Height() / 2}));
}

void NewGuideForm::WatchTarget()
{
    Widget* target = FindTarget(Guide().GuideValidTargetPath);
    if (target == m_WatchedButton.Get()) return;
    m_WatchedButton = target;
    // Ends the watch on the previous button, whose clicks must no longer complete the step.
    m_WatchScope.Begin();
    if (target)
        target->WatchClicks(m_WatchScope, [this] {
            // HARD_LONG_TAP is missing here on purpose of its rule in Update: it ends when its
            // condition is met, not with a click.
            if (Guide().GuideType == HARD_CLICK || Guide().GuideType == SOFT_CLICK) CompleteGuide();
        });
}

// True: without the guide, a touch on the centre of the target would reach it.
bool NewGuideForm::CanTouch(Widget& target)
{
    // The guide itself lies over the target and would catch the test touch, so it is made
    // untouchable for the query. It must be restored before returning, or the hard mask would stop
    // blocking.
    Root().SetTouchable(false);
    const bool canTouch = The<engine::Gui>().CanTouch(target);
    Root().SetTouchable(true);
    return canTouch;
}

void NewGuideForm::UpdateGuidePosition(const Widget& target)
{
    const VONewGuideInfo& guide = Guide();
    Widget &mask = Window().At("mask"), &circle = mask.At("pointCircle"), &hand = Window().At("hand");
    const Vec2 middle{target.Width() / 2, target.Height() / 2};
    const auto vector = [](const Ints& numbers) {
        return numbers.size() < 2 ? Vec2{} : Vec2{float(numbers[0]), float(numbers[1])};
    };
    const Vec2 size = vector(guide.ShowSize), offset = vector(guide.ShowOffset);
    circle.SetWidth(size.X);
    circle.SetHeight(size.Y);
    // The circle is a child of the mask and the hand a child of the window, so the same point is
    // converted twice.
    circle.SetMiddle(target.PointIn(mask, middle) + offset);
    const Vec2 tip = target.PointIn(Window(), middle) + offset;
    hand.SetX(tip.X - 6);
    hand.SetY(tip.Y - 2);
    // The position follows the target in each frame, but the animations start only once for each
    // step.
    if (circle.IsVisible()) return;
    circle.SetVisible(true);
    hand.SetVisible(true);
    hand.Play("press");
    mask.Play("t2", [ring = Ref<Widget>(&mask)] {
        if (ring) ring->Play("t1");
    });
}

void NewGuideForm::CompleteGuide()
{
    // Several triggers can fire for one step; only the first gets through. The flag is also set
    // before Close, so that OnClosed does not interrupt the step.
    if (std::exchange(m_IsGuideComplete, true)) return;
    const int guideId = Guide().Id;
    Close();
    // Called after Close, because the manager may at once open this form again for the next step.
    // The id was read earlier, while the form's data still belonged to this step.
    The<NewGuideManager>().CompleteGuide(guideId);
}

void NewGuideForm::OnClosed()
{
    m_WatchScope.End();
    if (!m_IsGuideComplete) The<NewGuideManager>().Interrupt(Guide().Id);
}

}
