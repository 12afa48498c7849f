/*
 * Opens, orders, updates and closes the forms of the interface. Open and Preload queue requests,
 * and OpenPending carries them out once per frame: Show finds or makes the form, and Begin starts
 * its scope and calls OnOpen. Open forms lie in groups, from bottom to top, and Arrange derives
 * drawing order, covering and visibility from these lists after each change. A closed form stays
 * in m_Forms for the next opening and is destroyed only by End.
 */
#include "engine/app/forms.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/gui/gui.h"
#include "engine/gui/sheen.h"

#include <algorithm>

namespace engine {

namespace {
// Returns true if opening a form with data `b` only repeats a pending call with data `a`: `b` is empty, or both are
// the same int. Other data is not compared, because opening a page twice is harmless.
bool IsRepeatedOpen(const std::any& a, const std::any& b)
{
    // any_cast on a pointer gives null for another type instead of throwing. After a pending 5,
    // another 5 or empty data is a repetition; 6 is not, nor is a 5 after empty data.
    const auto *number = std::any_cast<int>(&a), *other = std::any_cast<int>(&b);
    return !b.has_value() || (number && other && *number == *other);
}
}

Form::~Form() = default;

void Form::Close()
{
    if (m_IsOpen) The<Forms>().Close(*this, false);
}

// One list for each entry of Groups, with the same index.
Forms::Forms() : m_Groups(Groups.size()) {}
Forms::~Forms() { End(); }

const FormInfo& Forms::Need(int id) const
{
    const FormInfo* info = m_Table ? m_Table(id) : nullptr;
    if (!info) Fail("there is no form {0} in the form table", id);
    return *info;
}

std::any Forms::Sample(FormId id) const
{
    // An id that is not in the table throws; a form without a sample gives an empty value.
    const auto sample = m_Samples.find(Need(id.Value).Asset);
    return sample == m_Samples.end() ? std::any() : sample->second();
}

bool Forms::Has(FormId id) const
{
    const FormInfo* info = m_Table ? m_Table(id.Value) : nullptr;
    return info && m_Classes.Has(info->Asset);
}

Loading Forms::Open(FormId id, std::any data, const std::string& group)
{
    const FormInfo& info = Need(id.Value);
    // The second caller shares the promise of the first, whose data and group are kept. Forms that
    // allow several instances get one request per call.
    if (!info.AllowMultiInstance) {
        for (const PendingOpen& pending : m_Pending) {
            if (pending.Id == id.Value && !pending.IsPreload && IsRepeatedOpen(pending.Data, data))
                return pending.Promise.Loading();
        }
    }
    m_Pending.push_back({id.Value, std::move(data), group.empty() ? info.Group : group, false, {}});
    return m_Pending.back().Promise.Loading();
}

Loading Forms::Preload(FormId id)
{
    // Called only for its check: an unknown id throws here and not later in OpenPending.
    Need(id.Value);
    m_Pending.push_back({id.Value, {}, "", true, {}});
    return m_Pending.back().Promise.Loading();
}

Form& Forms::Make(int id)
{
    const FormInfo& info = Need(id);
    // A closed form is used again without another OnInit. A further instance is made only if all
    // existing ones with this id are open.
    for (const auto& form : m_Forms) {
        if (form->m_Id == id && !form->m_IsOpen) return *form;
    }
    std::unique_ptr<Form> form = m_Classes.Make(info.Asset);
    form->m_Id = id;
    form->m_Info = info;
    form->m_Scope.End();
    // A form may have no layout in the Gui; m_Widgets then stays null, and each use has to check
    // it.
    if (The<Gui>().Has(info.Asset)) {
        form->m_Widgets = &The<Gui>().Make(info.Asset);
        form->m_Widgets->SetVisible(false);
    }
    try {
        form->OnInit();
    } catch (...) {
        // The form holds only a pointer to its widgets, so they must be removed explicitly. The
        // form itself has not yet entered m_Forms, and the next attempt makes a new one.
        if (form->m_Widgets) form->m_Widgets->Remove();
        throw;
    }
    m_Forms.push_back(std::move(form));
    return *m_Forms.back();
}

void Forms::OpenPending()
{
    const int64_t frame = The<Clock>().FrameCount();
    CallEach(m_Forms, [frame](Form& form) {
        // A form opened in frame 10 has the value 11 and gets OnOpenComplete in frame 11. -1 means
        // that no call is due, and resetting it first keeps the call from being repeated.
        if (form.m_CompleteFrame < 0 || form.m_CompleteFrame > frame) return;
        form.m_CompleteFrame = -1;
        TryCall(form.Name(), [&] { form.OnOpenComplete(); });
    });
    // Opens one form at a time, because its OnOpen may close forms that are still pending. Forms that OnOpen opens
    // appear in the next frame.
    for (size_t count = m_Pending.size(); count > 0 && !m_Pending.empty(); --count) {
        // Taken out of the list before Show, because OnOpen may add or remove pending requests.
        PendingOpen pending = std::move(m_Pending.front());
        m_Pending.erase(m_Pending.begin());
        try {
            Show(pending);
            pending.Promise.Succeed();
        } catch (const std::exception& error) {
            const FormInfo* info = m_Table(pending.Id);
            Log(Level::Error, "{0} cannot be opened: {1}", info ? info->Asset : "", error.what());
            pending.Promise.Fail(error.what());
        }
    }
}

void Forms::Begin(Form& form, const std::any& data)
{
    form.m_Scope.Begin();
    form.m_IsVisible = true;
    form.m_CompleteFrame = The<Clock>().FrameCount() + 1;
    The<Sheen>().Since = The<Clock>().RealTime();
    // Comes before OnOpen, so that the form already has its place and visibility there.
    Arrange();
    try {
        form.OnOpen(data);
    } catch (...) { // close a form that is only partly set up
        // OnOpen may have closed the form itself before it threw.
        if (form.m_IsOpen) Close(form, false);
        throw;
    }
}

void Forms::Show(PendingOpen& pending)
{
    const FormInfo& info = Need(pending.Id);
    Form* open = info.AllowMultiInstance ? nullptr : Find(pending.Id);
    if (open) {
        if (pending.IsPreload) return;
        // A form that is already open keeps its place in its group and gets OnOpen again with the
        // new data; FormOpened is not fired.
        Begin(*open, pending.Data);
        if (open->m_IsOpen && open->m_Widgets) open->m_Widgets->PlayEffects(true); // restart the form's effects
        return;
    }
    Form& form = Make(pending.Id);
    if (pending.IsPreload) return;
    form.m_IsOpen = true;
    const auto group = std::find(Groups.begin(), Groups.end(), pending.Group);
    // An unknown group name falls back to the first group. The new form goes on top of its group.
    m_Groups[group == Groups.end() ? 0 : size_t(group - Groups.begin())].push_back(&form);
    Begin(form, pending.Data);
    if (form.m_IsOpen) Fire(FormOpened{pending.Id, &form});
}

void Forms::Close(FormId id)
{
    const bool isOneOfMany = Need(id.Value).AllowMultiInstance;
    // Runs from the newest request to the oldest, so that erasing does not skip any. For a form
    // with a single instance, all its pending openings are cancelled and the open form is closed
    // as well; preloads stay.
    for (size_t i = m_Pending.size(); i-- > 0;) {
        if (m_Pending[i].Id != id.Value || m_Pending[i].IsPreload) continue;
        m_Pending[i].Promise.Fail("closed before it opened");
        m_Pending.erase(m_Pending.begin() + ptrdiff_t(i));
        if (isOneOfMany) return; // close only the newest instance, which was still pending
    }
    if (Form* form = Find(id)) Close(*form, false);
}

void Forms::Close(Form& form, bool isShutdown)
{
    if (!form.m_IsOpen) return;
    std::vector<Form*> below = OpenedForms();
    // Erases the form and everything above it: with A, B, C and D open from bottom to top, closing
    // C leaves A and B, and only these get OnUncovered.
    below.erase(std::find(below.begin(), below.end(), &form), below.end());
    // Set before OnClose, so that a Close called from there returns at once.
    form.m_IsOpen = false;
    form.m_CompleteFrame = -1;
    for (auto& group : m_Groups) std::erase(group, &form);
    if (form.m_Widgets) form.m_Widgets->SetVisible(false);
    TryCall(form.Name(), [&] { form.OnClose(isShutdown); });
    form.m_Scope.End();
    // At shutdown the remaining forms are closed too, so they need no new order, event or
    // OnUncovered.
    if (isShutdown) return;
    Arrange();
    Fire(FormClosed{form.m_Id});
    for (Form* one : below) TryCall(one->Name(), [&] { one->OnUncovered(); });
}

Form* Forms::Find(FormId id) const
{
    // Searches from the top, so that of several instances the uppermost is found.
    for (auto group = m_Groups.rbegin(); group != m_Groups.rend(); ++group) {
        for (auto form = group->rbegin(); form != group->rend(); ++form) {
            if ((*form)->m_Id == id.Value) return *form;
        }
    }
    return nullptr;
}

bool Forms::IsPending(FormId id) const
{
    return std::any_of(m_Pending.begin(), m_Pending.end(),
                       [&](const PendingOpen& pending) { return pending.Id == id.Value && !pending.IsPreload; });
}

std::vector<Form*> Forms::OpenedForms() const
{
    std::vector<Form*> all;
    for (const auto& group : m_Groups) all.insert(all.end(), group.begin(), group.end());
    return all;
}

void Forms::SetVisible(FormId id, bool isVisible)
{
    if (Form* form = Find(id)) {
        form->m_IsVisible = isVisible;
        Arrange();
    }
}

// Updates the drawing order of all forms, and which of them are covered or visible.
void Forms::Arrange()
{
    for (size_t g = 0; g < m_Groups.size(); ++g) {
        // While m_IsCameraOpen is false, only the forms of this one group are drawn; covering is
        // still worked out for all.
        const bool isDrawn = m_IsCameraOpen || Groups[g] == std::string_view("IpadMask");
        bool isCovered = false;
        // Goes from top to bottom within one group. If B of A, B and C is visible and has
        // PauseCoveredUIForm, C and B stay uncovered and A is covered. Forms in other groups do
        // not matter.
        for (size_t i = m_Groups[g].size(); i-- > 0;) {
            Form& form = *m_Groups[g][i];
            form.m_IsCovered = isCovered;
            isCovered |= form.m_Info.PauseCoveredUIForm && form.m_IsVisible;
            if (!form.m_Widgets) continue;
            // The form with index 3 in group 2 gets 2300. A group has room for ten forms; index 10
            // would get 3000, where group 3 begins.
            form.m_Widgets->SetOrder(int(g) * 1000 + int(i) * 100);
            form.m_Widgets->SetVisible(isDrawn && form.IsVisible());
        }
    }
}

void Forms::Update(float elapsed, float realElapsed)
{
    PooledVector<Form*> all; // copied: OnUpdate may open and close forms
    for (const auto& group : m_Groups) all.insert(all.end(), group.begin(), group.end());
    for (Form* form : all) {
        // Checked just before each call, since an earlier OnUpdate may have closed or covered this
        // form. The pointers stay valid, because closing does not destroy a form.
        if (form->m_IsOpen && !form->m_IsCovered)
            TryCall(form->Name(), [&] { form->OnUpdate(elapsed, realElapsed); });
    }
}

void Forms::End()
{
    m_Pending.clear();
    // Close takes the form out of its group, which ends the inner loop; the forms themselves are
    // destroyed only after all have closed.
    for (auto& group : m_Groups) {
        while (!group.empty()) Close(*group.back(), true);
    }
    m_Forms.clear();
}

}
