/*
 * Draws small separate scenes into pictures for forms and moves them only while a form shows them.
 * A view notes the frame of its last request, and the figure and cutscene components ask
 * IsVisible, which compares that number with the current frame. A figure hands its clips to a
 * component on its object, which steps the animator itself and works through a queue. A cutscene
 * starts its timeline once its scene is loaded, live and wanted, in whatever order this happens.
 */
#include "engine/draw/model_view.h"

#include "engine/base/clock.h"
#include "engine/draw/drawing.h"
#include "engine/draw/held_things.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/timeline.h"
#include "engine/world/world.h"

#include <deque>
#include <numbers>

namespace engine {

int ModelView::Layer()
{
    static const int layer = LayerNumber("Stage");
    return layer;
}

ModelView::ModelView(int width, int height) : m_Picture(std::make_unique<RenderTarget>(width, height, false))
{
    auto& world = The<World>();
    SceneObject& top = world.Make("Stage");
    world.KeepAfterUnload(top);
    top.SetLayer(Layer());
    top.SetPosition({5000, 0, 0}); // far away from the scene, so that searches by position do not find it
    m_Root = &top;
    The<Drawing>().Add(*this);
    // Gives the frame number its first value, so that a new view counts as visible in this frame
    // and the next.
    RequestDrawing();
}

ModelView::~ModelView()
{
    if (Has<Drawing>()) The<Drawing>().Remove(*this);
    if (m_Root) m_Root->Destroy();
}

void ModelView::RequestDrawing() { m_RequestedFrame = The<Clock>().FrameCount(); }
// A request in frame 10 counts in frames 10 and 11; from frame 12 on the view is hidden.
bool ModelView::IsVisible() const { return The<Clock>().FrameCount() - m_RequestedFrame <= 1; }

class Figure::Player : public Component {
public:
    struct QueuedClip {
        engine::Name Clip;
        bool Loops;
    };
    const ModelView* View = nullptr;
    Animator* FigureAnimator = nullptr;
    engine::Name CurrentClip;
    bool Loops = false, IsStill = true;
    std::deque<QueuedClip> QueuedClips;

    // The first clip starts directly, as there is no earlier clip to blend from; later ones fade
    // in. Figure::Clear keeps CurrentClip, so a clip started after it fades in from the held pose.
    void Start(const QueuedClip& next)
    {
        CurrentClip.IsEmpty() ? FigureAnimator->Play(next.Clip) : FigureAnimator->CrossFade(next.Clip, 0.2f);
        CurrentClip = next.Clip;
        Loops = next.Loops;
        IsStill = false;
    }
    // Ignores animation events, so that footsteps are silent in forms.
    bool OnCall(engine::Name, const CallValues&) override { return true; }
    void OnFrame(float realElapsed) override
    {
        if (!View->IsVisible()) return;
        const float elapsed = std::min(realElapsed, 0.1f);
        const float length = FigureAnimator->Length(CurrentClip);
        // A clip counts as over one step early: with a length of 2 s, a progress of 0.96 and a
        // step of 0.1 s, 1.92 + 0.1 passes 2, so a queued clip fades in before this one ends. A
        // clip of length 0 is never over.
        const bool isOver = !IsStill && length > 0 && FigureAnimator->Progress() * length + elapsed >= length;
        if (isOver && !QueuedClips.empty()) {
            const QueuedClip next = QueuedClips.front();
            QueuedClips.pop_front();
            Start(next);
        } else if (isOver && !Loops) {
            IsStill = true; // the figure stays in its last pose
        } else if (isOver && FigureAnimator->Progress() >= 1) {
            // A looping clip restarts only at its full length, not one step early, and then still
            // moves by this frame's step below.
            FigureAnimator->Play(CurrentClip);
        }
        if (!IsStill) FigureAnimator->Animate(elapsed);
    }
};

Figure::Figure(const std::string& model) : m_View(int(Width + 2 * SideMargin), int(Height + TopMargin))
{
    // Camera distance, visible height without the margin above the figure, and height of this margin, in metres.
    constexpr float far = 5, tall = 2.68f, more = tall * TopMargin / Height;
    // The height with margin is 2.68 + 0.335 = 3.015 m, which gives about 33.6 degrees. Camera and
    // target rise by half the margin, so the extra height appears only above the figure.
    const float fov = 2 * std::atan((tall + more) / 2 / far) * 180 / std::numbers::pi_v<float>;
    m_View.SetCamera({0, 1.2f + more / 2, far}, {0, 0.95f + more / 2, 0}, fov);
    SceneObject& object = The<World>().Make(model, &m_View.Root());
    object.SetRotation(Euler(0, 16, 0)); // the figure faces the camera, slightly turned
    auto& body = object.Add<Animator>();
    body.SetManual(true);
    body.SetModel(model);
    object.Add<SkinnedRenderer>();
    object.Add<HeldThings>();
    m_Player = &object.Add<Player>();
    m_Player->FigureAnimator = &body;
    m_Player->View = &m_View;
}

Animator& Figure::GetAnimator() const { return *m_Player->FigureAnimator; }

void Figure::Play(Name clip, bool loop)
{
    m_Player->QueuedClips.clear();
    m_Player->Start({clip, loop});
}

// A looping clip also gives way to a queued one, at the end of its current round.
void Figure::Queue(Name clip, bool loop)
{
    if (m_Player->IsStill)
        m_Player->Start({clip, loop});
    else
        m_Player->QueuedClips.push_back({clip, loop});
}

void Figure::Clear()
{
    m_Player->QueuedClips.clear();
    m_Player->IsStill = true;
}

// Pauses a cutscene while its form is closed. Closed forms stay in memory, so their cutscenes would otherwise run
// during battles.
class Cutscene::CutscenePauser : public Component {
public:
    Cutscene* Owner = nullptr;
    void OnFrame(float) override
    {
        const bool isVisible = Owner->m_View.IsVisible();
        if (!Owner->m_Set || Owner->m_Set->IsActive() == isVisible) return;
        Owner->m_Set->SetActive(isVisible);
        Owner->Run();
    }
};

Cutscene::Cutscene(const std::string& name, int width, int height) : m_View(width, height)
{
    // The pauser sits on the root, above the scene that it switches off, so that it can switch the
    // scene on again.
    m_View.Root().Add<CutscenePauser>().Owner = this;
    const auto film = The<Assets>().Load<Template>("Assets/GameMain/Prefabs/Film/" + name + ".object");
    m_Scope.When(film, [this, film] {
        if (!film) return;
        SceneObject& set = The<World>().Make(*film.Get(), &m_View.Root());
        set.SetLayer(ModelView::Layer(), true);
        m_Set = &set;
        m_Timeline = set.FindInChildren<Timeline>();
        if (!m_Timeline) return;
        m_Timeline->SetRealTime(true);
        m_Timeline->WhenStopped(m_Scope, [this] { Run(); });
        Run();
    });
}

void Cutscene::Run()
{
    if (m_IsPlaying && m_Timeline && m_Timeline->IsLive()) m_Timeline->Play();
}

void Cutscene::Play()
{
    m_IsPlaying = true;
    Run();
}

}
