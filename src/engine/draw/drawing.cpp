/*
 * Draws a whole frame: first the shadow texture, then the model views, then the cameras with their
 * own target, and last the cameras of the window, whose shared picture goes through PostProcess.
 * Each of these steps refills the same DrawList, and SetCamera passes the eye, sun, fog and shadow
 * values to the shaders once the target is current. Crowds are queued anew for each frame and
 * forgotten at its end. Render targets are kept between frames and made again only when their size
 * changes.
 */
#include "engine/draw/drawing.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/draw/camera_rig.h"
#include "engine/draw/model_view.h"
#include "engine/draw/renderer.h"

namespace engine {

namespace {
// Owns a copy of the instances, so the caller's array may go away after DrawCrowd. The draw list
// points into this copy.
struct QueuedCrowd {
    MeshRef Mesh;
    MaterialRef Material;
    std::vector<CrowdInstance> Instances;
    int Layer;
};
struct Sun {
    Vec3 Direction = Normalize(Vec3{0.4f, 1, -0.5f}); // direction towards the sun
    engine::Color Color{1, 0.9f, 0.75f, 1};
};
// A light's forward axis is the way its light travels, so the direction towards the sun is the
// opposite. Without a light, the defaults of Sun apply.
Sun SunOf(const Light* light)
{
    return light ? Sun{-light->Object().Forward(), light->GetColor() * light->Intensity()} : Sun();
}
}

struct Drawing::Inner {
    // Shared by all cameras, model views and the shadow texture. Begin empties it for each of them
    // but keeps its shadow textures.
    DrawList List;
    UniformBlock Camera{CameraBlock, 16}, Global{GlobalBlock, Shaders::BlockRowCount};
    // Glow holds two sizes, each as a result followed by a spare target for Blur. Glass holds four
    // such pairs.
    std::unique_ptr<RenderTarget> Picture, Spare, ShadowMap, SoftShadowMaps[2], Glow[4], Glass[4][2];
    std::vector<QueuedCrowd> Crowds; // entries from CrowdCount on are unused and keep their memory
    size_t CrowdCount = 0;
    // Written by DrawShadowMap and read by SetCamera for the cameras that follow.
    ScreenMatrix ToShadowMap;
    // 0 means no shadows; ToShadowMap may then be out of date.
    float ShadowStrength = 0;
    std::unique_ptr<Geometry> Fullscreen = std::make_unique<Geometry>(4, std::initializer_list<VertexAttribute>{});

    void SetCamera(const Matrix& eye, const ScreenMatrix& toScreen, const Environment& environment, const Sun& sun);
    void DrawWithoutShadows(const SceneObject& object, const Matrix& eye, const ScreenMatrix& toScreen,
                            const Environment& environment, const Sun& sun); // also draws the object's children
    void DrawFullscreen(Program& program, const Texture& picture);           // draws `program` over the whole target
    // Blurs a picture. `to` and `between` must have the same size.
    void Blur(const Texture& picture, RenderTarget& to, RenderTarget& between);
    static void Resize(std::unique_ptr<RenderTarget>& target, int width, int height, bool hasDepth, int samples);

    static constexpr int ShadowMapPixels = 1536; // width and height of the shadow texture
    void MakeShadowMap() { Resize(ShadowMap, ShadowMapPixels, ShadowMapPixels, false, 4); }
    // All model views are drawn here, one after the other, then copied into their own pictures. As large as the
    // largest.
    std::unique_ptr<RenderTarget> ModelViews;
    // Grows in each direction separately and never shrinks: 700 x 300 followed by 200 x 900 gives
    // 700 x 900. Thus views of different sizes do not make the target anew in every frame.
    void MakeRoomForModelView(Vec2 size, int samples)
    {
        int width = int(size.X), height = int(size.Y);
        if (ModelViews) {
            width = std::max(width, ModelViews->Width());
            height = std::max(height, ModelViews->Height());
        }
        Resize(ModelViews, width, height, true, std::max(samples, 4));
    }
};

Drawing::Drawing() : m_Inner(std::make_unique<Inner>()) {}
// Defined here because the unique_ptr can delete Inner only where its full definition is known.
Drawing::~Drawing() = default;

void DrawCrowd(const MeshRef& mesh, const MaterialRef& material, std::span<const CrowdInstance> instances, int layer)
{
    // Gather dereferences mesh and material without a test, so null ones must be stopped here.
    if (mesh && material && !instances.empty()) The<Drawing>().Queue(mesh, material, instances, layer);
}

void Drawing::Queue(const MeshRef& mesh, const MaterialRef& material, std::span<const CrowdInstance> instances,
                    int layer)
{
    Inner& inner = *m_Inner;
    // Reuses entries of earlier frames. With three entries kept and CrowdCount 0, the next three
    // crowds need no new entry, and `assign` can use the memory their instances already have.
    if (inner.CrowdCount == inner.Crowds.size()) inner.Crowds.emplace_back();
    QueuedCrowd& crowd = inner.Crowds[inner.CrowdCount++];
    crowd.Mesh = mesh;
    crowd.Material = material;
    crowd.Layer = layer;
    crowd.Instances.assign(instances.begin(), instances.end());
}

// A directional light tagged MainLight wins; otherwise it is the first directional light in the
// list. Returns null if there is none, so callers must check.
Light* Drawing::MainLight() const
{
    static const Name tag{"MainLight"};
    Light* main = nullptr;
    for (Light* light : m_Lights) {
        if (light->Kind() != LightKind::Directional) continue;
        if (light->Object().Tag() == tag) return light;
        if (!main) main = light;
    }
    return main;
}

// Keeps the target if its size already fits; `hasDepth` and `samples` matter only when it is
// created. A new target loses the old contents, and pointers to the old picture must not be used
// any more.
void Drawing::Inner::Resize(std::unique_ptr<RenderTarget>& target, int width, int height, bool hasDepth, int samples)
{
    if (target && target->Width() == width && target->Height() == height) return;
    // Free the old target first, so that both do not take up memory at the same time.
    target = nullptr;
    target = std::make_unique<RenderTarget>(std::max(width, 1), std::max(height, 1), hasDepth, samples);
}

// Call this after Begin of the target, because the size in row 13 is that of the current target.
// The order of the rows is a contract with the shaders that read this block.
void Drawing::Inner::SetCamera(const Matrix& eye, const ScreenMatrix& toScreen, const Environment& environment,
                               const Sun& sun)
{
    const auto row = [](const Color& c, float w) { return Vec4{c.R, c.G, c.B, w}; };
    const Vec2 size = RenderTarget::CurrentSize();
    const bool isRich = The<Shaders>().Detail() >= 300;
    Vec4 rows[16];
    std::copy_n(toScreen.Rows, 4, rows);
    std::copy_n(ToShadowMap.Rows, 4, rows + 4);
    // Wrapping the time every 3600 seconds keeps the float precise in long sessions: 7205 becomes
    // 5.
    rows[8] = {eye.Position.X, eye.Position.Y, eye.Position.Z, float(std::fmod(The<Clock>().GameTime(), 3600))};
    rows[9] = {sun.Direction.X, sun.Direction.Y, sun.Direction.Z, ShadowStrength};
    rows[10] = row(sun.Color, 1);
    rows[11] = row(environment.Ambient, 1);
    rows[12] = row(environment.Fog, environment.FogDepth);
    // The limit of 1 avoids a division by zero for an empty target.
    rows[13] = {size.X, size.Y, 1 / std::max(size.X, 1.f), 1 / std::max(size.Y, 1.f)};
    rows[14] = {isRich ? 1.f : 0.f, environment.FogFrom, 0, 0};
    rows[15] = row(environment.Overhead, 1);
    Camera.Set(rows);
    // Global values changed after this point reach the shaders with the next SetCamera call.
    Global.Set(The<Shaders>().Block());
}

// Draws into the current target, so the caller must begin it first. The picture takes texture unit
// 0, which leaves the units from 1 on for further textures. Three corners are enough, as one large
// triangle can cover the target.
void Drawing::Inner::DrawFullscreen(Program& program, const Texture& picture)
{
    static const Name name{"_MainTex"};
    SetDrawState({});
    program.Set(name, picture, 0);
    Fullscreen->Draw(0, 3);
}

// Blurs sideways into `between`, then upwards into `to`. `picture` may belong to `to`, because it
// is read only before `to` is begun; `between` must be a different target.
void Drawing::Inner::Blur(const Texture& picture, RenderTarget& to, RenderTarget& between)
{
    static const Name offsets{"offsets"};
    Program& blur = The<Programs>().GetImageEffect("Blur");
    between.Begin();
    // One texel of the result: 1/256 for a width of 256.
    blur.Set(offsets, Vec4{1 / float(to.Width()), 0, 0, 0});
    DrawFullscreen(blur, picture);
    to.Begin();
    blur.Set(offsets, Vec4{0, 1 / float(to.Height()), 0, 0});
    DrawFullscreen(blur, *between.Picture());
}

void Drawing::Inner::DrawWithoutShadows(const SceneObject& object, const Matrix& eye, const ScreenMatrix& toScreen,
                                        const Environment& environment, const Sun& sun)
{
    // SetCamera copies the strength into the camera block, so it must be 0 before that call. It is
    // put back at the end for the cameras drawn later.
    const float shadows = std::exchange(ShadowStrength, 0.f);
    SetCamera(eye, toScreen, environment, sun);
    List.Begin(eye, toScreen);
    // Takes the live renderers below the object, whatever their layer. Queued crowds are not
    // included.
    object.ForEachInChildren<Renderer>([&](Renderer& renderer) {
        if (renderer.IsLive()) TryCall(Hook{renderer, "AddToDrawList"}, [&] { renderer.AddToDrawList(List); });
    });
    List.Draw();
    ShadowStrength = shadows;
}

void Drawing::Gather(DrawList& list, LayerMask layers)
{
    m_Renderers.ForEach([&](Renderer& renderer) {
        // Bit n of the mask stands for layer n: mask 6 has bits 1 and 2 set, so layer 1 is drawn
        // and layer 0 is not.
        if (layers >> renderer.Object().Layer() & 1)
            TryCall(Hook{renderer, "AddToDrawList"}, [&] { renderer.AddToDrawList(list); });
    });
    for (size_t i = 0; i < m_Inner->CrowdCount; ++i) {
        const QueuedCrowd& crowd = m_Inner->Crowds[i];
        if (layers >> crowd.Layer & 1) list.Add(*crowd.Mesh, *crowd.Material, crowd.Instances);
    }
}

// Draws everything that blocks the sun, as seen from the sun. The ground uses the result as shadows.
void Drawing::DrawShadowMap(const Camera& camera)
{
    static constexpr int size = Inner::ShadowMapPixels;
    static constexpr float half = 26;
    Inner& inner = *m_Inner;
    // Reset before any early return, so that a frame without a usable sun does not show the
    // shadows of the last one. The textures are unset too, because a texture must not be read
    // while it is being drawn.
    inner.ShadowStrength = 0;
    inner.List.SetShadowMaps(nullptr, nullptr);
    const Light* sun = MainLight();
    const Vec3 direction = sun ? sun->Object().Forward() : Vec3{};
    // Needs light that falls at least about 9 degrees below the horizontal; a lower sun would
    // stretch shadows far beyond the texture.
    if (!sun || sun->Shadow() <= 0 || direction.Y > -0.15f) return;
    inner.MakeShadowMap();

    // Centre the shadow texture on the ground in the middle of the picture. Move it only by whole texels, so that
    // shadow edges do not flicker.
    const Vec3 from = camera.Object().Position(), ahead = camera.Object().Forward();
    // Follows the view direction down to height 0: from height 10 with a slope of -0.5, that is 20
    // m. The limit of 60 m keeps flat views near the camera, and views without a clear downward
    // slope use 20 m.
    const float distance = ahead.Y < -0.1f ? std::min(from.Y / -ahead.Y, 60.f) : 20;
    Vec3 middle = from + ahead * distance;
    const Matrix turn = Matrix::Of({}, LookRotation(direction));
    // 52 m across 1536 texels, about 0.034 m each. A position of 1 m along an axis is thus moved
    // back to 29 texels, about 0.982 m.
    const float texel = 2 * half / size;
    const auto snap = [&](Vec3 axis) { middle -= axis * std::fmod(Dot(middle, axis), texel); };
    // Only the two axes in the plane of the texture matter; moving along the light does not shift
    // any texel.
    snap(turn.X);
    snap(turn.Y);
    Matrix eye = turn;
    // With a far distance of 160, stepping back 80 m covers about the same depth on both sides of
    // the middle.
    eye.Position = middle - direction * 80;
    inner.ToShadowMap = ScreenMatrix::Orthographic(eye, {half, half}, 0.1f, 160);

    inner.ShadowMap->Begin();
    const Color none{0, 0, 0, 0};
    Clear(&none, false);
    inner.SetCamera(eye, inner.ToShadowMap, m_Environment, SunOf(sun));
    inner.List.Begin(eye, inner.ToShadowMap);
    // Objects of the model view layer are left out, as DrawModelView draws them.
    Gather(inner.List, camera.Layers() & ~(1u << ModelView::Layer()));
    static const Name caster{"ProjectorShadow/ShadowCaster"};
    // With a replacement shader, the list leaves out rectangles, outlines and hidden parts.
    inner.List.Draw(caster);
    inner.ShadowMap->Finish();

    // Blur the shadow texture for tall objects: their shadows have softer edges than those of low objects.
    auto& [soft, between] = inner.SoftShadowMaps;
    // 1536 / 6 = 256 pixels, so each blur step reaches six times as far as at full size.
    Inner::Resize(soft, size / 6, size / 6, false, 0);
    Inner::Resize(between, size / 6, size / 6, false, 0);
    inner.Blur(*inner.ShadowMap->Picture(), *soft, *between);
    // A second round on the result widens the soft edges further.
    inner.Blur(*soft->Picture(), *soft, *between);
    inner.List.SetShadowMaps(inner.ShadowMap->Picture().get(), soft->Picture().get());
    // Set last, so that drawing the shadow texture itself ran with strength 0. A light with full
    // shadow strength gives 0.75, which keeps some light in the shadows.
    inner.ShadowStrength = sun->Shadow() * 0.75f;
}

void Drawing::DrawCamera(Camera& camera, RenderTarget& picture)
{
    Inner& inner = *m_Inner;
    const SceneObject& object = camera.Object();
    const Matrix eye = Matrix::Of(object.Position(), object.Rotation());
    // Serves as the slope of a perspective camera or as the half size of an orthographic one.
    const Vec2 slope = camera.HalfSizeAt(1);
    const ScreenMatrix toScreen = camera.OrthographicSize() > 0
                                      ? ScreenMatrix::Orthographic(eye, slope, camera.Near(), camera.Far())
                                      : ScreenMatrix::Perspective(eye, slope, camera.Near(), camera.Far());
    picture.Begin();
    inner.SetCamera(eye, toScreen, m_Environment, SunOf(MainLight()));
    // The sky needs view rays that spread out, so orthographic cameras keep the plain background.
    // Depth mode keeps the colours, so that a camera can draw on top of an earlier one.
    if (camera.GetClearMode() == ClearMode::All) {
        Clear(&camera.Background());
        if (camera.OrthographicSize() <= 0 && camera.Replacement().IsEmpty()) DrawSky(camera, slope.Y);
    } else if (camera.GetClearMode() == ClearMode::Depth) {
        Clear(nullptr);
    }
    inner.List.Begin(eye, toScreen);
    Gather(inner.List, camera.Layers() & ~(1u << ModelView::Layer()));
    // Runs once before the first transparent item, when the picture holds the solid objects.
    // Blurring leaves another target current, so the camera's picture must be begun again.
    const auto glass = [&] {
        DrawBlurredCopies(picture);
        picture.Begin();
    };
    inner.List.Draw(camera.Replacement(), camera.HasBlurredCopies() ? std::function<void()>(glass) : nullptr);
    picture.Finish();

    if (camera.Effects().empty() || The<Shaders>().Detail() < 300) return;
    // An effect cannot read the picture it is writing, so it draws into Spare and the result is
    // copied back. The next effect then starts from this result.
    Inner::Resize(inner.Spare, picture.Width(), picture.Height(), false, 0);
    for (const MaterialRef& effect : camera.Effects()) {
        Program& program = The<Programs>().GetImageEffect(effect->Shader().Text());
        // DrawFullscreen binds the picture to unit 0.
        int unit = 1;
        for (const auto& [name, standard] : effect->Info().Defaults) {
            const Value& value = effect->Get(name);
            if (value.Texture())
                program.Set(name, *value.Texture(), unit++);
            else
                program.SetNumbers(name, value.Vector());
        }
        inner.Spare->Begin();
        inner.DrawFullscreen(program, *picture.Picture());
        picture.Begin();
        inner.DrawFullscreen(The<Programs>().GetImageEffect("Copy"), *inner.Spare->Picture());
        picture.Finish();
    }
}

void Drawing::DrawSky(const Camera& camera, float up)
{
    // The shader needs the vertical component of the view direction at the lower and upper edge of the picture.
    const SceneObject& object = camera.Object();
    // `edge` is the height of the ray at distance 1. For a level camera and an edge of 0.577, the
    // result is 0.577 / 1.155, about 0.5.
    const auto slope = [&](float edge) { return Normalize(object.Rotation() * Vec3{0, edge, 1}).Y; };
    const Color top = camera.Background();
    Program& program = The<Programs>().GetImageEffect("Sky");
    static const Name upper{"Upper"}, lower{"Lower"}, slopes{"Slope"};
    program.Set(upper, top * Color{0.8f, 0.86f, 0.95f, 1});
    // Halfway to the fog colour, so that the sky goes over into distant fogged objects.
    program.Set(lower, Lerp(top, m_Environment.Fog, 0.5f));
    program.Set(slopes, Vec4{slope(-up), slope(up), 0, 0});
    m_Inner->DrawFullscreen(program, *Texture::White());
}

// Makes four copies, each from the one before, so that they get smaller and softer step by step.
// Leaves a Glass target current.
void Drawing::DrawBlurredCopies(RenderTarget& picture)
{
    static const Name names[] = {"_GrabBlurTexture_0", "_GrabBlurTexture_1", "_GrabBlurTexture_2",
                                 "_GrabBlurTexture_3"};
    picture.Finish();
    const Texture* from = picture.Picture().get();
    for (int i = 0; i < 4; ++i) {
        auto& [first, second] = m_Inner->Glass[i];
        // Divides by 4, 8, 16 and 32: a width of 1280 gives 320, 160, 80 and 40.
        const int width = picture.Width() / (4 << i), height = picture.Height() / (4 << i);
        Inner::Resize(first, width, height, false, 0);
        Inner::Resize(second, width, height, false, 0);
        m_Inner->Blur(*from, *first, *second);
        The<Shaders>().Set(names[i], first->Picture());
        from = first->Picture().get();
    }
}

// Adds the glow around bright areas and darkens the corners of the picture.
void Drawing::PostProcess(RenderTarget& picture)
{
    Inner& inner = *m_Inner;
    static const Name bloom{"Bloom"}, wide{"WideBloom"}, hasBloom{"HasBloom"};
    const bool isRich = The<Shaders>().Detail() >= 300;
    if (isRich) {
        const Texture* from = picture.Picture().get();
        // The first round takes the bright areas at a quarter of the size. The second shrinks that
        // result to a sixteenth for a wider glow, so the order matters.
        for (int i = 0; i < 2; ++i) {
            auto &first = inner.Glow[i * 2], &second = inner.Glow[i * 2 + 1];
            const int part = i == 0 ? 4 : 16;
            Inner::Resize(first, picture.Width() / part, picture.Height() / part, false, 0);
            Inner::Resize(second, picture.Width() / part, picture.Height() / part, false, 0);
            first->Begin();
            inner.DrawFullscreen(The<Programs>().GetImageEffect(i == 0 ? "Bright" : "Copy"), *from);
            inner.Blur(*first->Picture(), *first, *second);
            from = first->Picture().get();
        }
    }
    RenderTarget::BeginWindow();
    Program& finish = The<Programs>().GetImageEffect("Finish");
    finish.Set(hasBloom, isRich ? 1.f : 0.f);
    // The Glow targets may not exist at low detail, so white textures take their place and
    // HasBloom is 0.
    finish.Set(bloom, isRich ? *inner.Glow[0]->Picture() : *Texture::White(), 1);
    finish.Set(wide, isRich ? *inner.Glow[2]->Picture() : *Texture::White(), 2);
    inner.DrawFullscreen(finish, *picture.Picture());
}

void Drawing::Draw(bool isSeen)
{
    // These two calls also run when nothing is drawn.
    The<CameraRig>().Frame();
    m_BeforeFrame.Call();
    Inner& inner = *m_Inner;
    if (HasDisplay() && isSeen) {
        // Cameras of equal depth keep their order, so overlapping ones do not swap between frames.
        std::stable_sort(m_Cameras.begin(), m_Cameras.end(),
                         [](const Camera* a, const Camera* b) { return a->Depth() < b->Depth(); });
        const Vec2 size = WindowSize() * m_ResolutionScale;
        Inner::Resize(inner.Picture, int(size.X), int(size.Y), true, m_Samples);
        SetScissor(nullptr);
        // Must come before the cameras, which read its textures, matrix and strength through
        // SetCamera and the list.
        if (const Camera* main = Camera::Main()) DrawShadowMap(*main);
        for (ModelView* view : m_ModelViews) {
            if (view->IsVisible()) DrawModelView(*view);
        }
        // These pictures must be ready before the window's cameras can show them.
        for (Camera* camera : m_Cameras) {
            if (camera->Target()) DrawCamera(*camera, *camera->Target());
        }
        bool isFirst = true;
        for (Camera* camera : m_Cameras) {
            if (camera->Target() || camera->Object().Layer() == ModelView::Layer()) continue;
            // If the first camera does not clear everything itself, the last frame would remain
            // visible behind it.
            if (isFirst && camera->GetClearMode() != ClearMode::All) {
                inner.Picture->Begin();
                engine::Clear(&camera->Background());
            }
            isFirst = false;
            DrawCamera(*camera, *inner.Picture);
        }
        // No camera has drawn to the window, so it becomes black.
        if (isFirst) {
            RenderTarget::BeginWindow();
            const Color black{0, 0, 0, 1};
            Clear(&black);
        } else {
            PostProcess(*inner.Picture);
        }
    }
    // Stands outside the condition, so that crowds do not pile up while nothing is drawn.
    inner.CrowdCount = 0;
}

// Does one piece of work per call, so that a caller can spread the preparation over time. Returns
// true if it did something and should be called again, false when all is ready or there is no
// display.
bool Drawing::PrepareNext()
{
    if (!HasDisplay()) return false;
    if (The<Programs>().PrepareNext()) return true;
    // A driver can take many milliseconds to clear the memory of a large render target.
    if (!m_Inner->ShadowMap) {
        m_Inner->MakeShadowMap();
        return true;
    }
    if (!m_Inner->ModelViews) { // draw heroes and chests
        m_Inner->MakeRoomForModelView({736, 1280}, m_Samples);
        return true;
    }
    return false;
}

void Drawing::DrawModelView(ModelView& view)
{
    if (!view.m_Root) return;
    Inner& inner = *m_Inner;
    const SceneObject& top = *view.m_Root;
    // The view's eye and target are given in the space of its root object.
    Vec3 position = top.ToWorld().TransformPoint(view.m_Eye), seen = top.ToWorld().TransformPoint(view.m_LookAt);
    float fov = view.m_Fov;
    if (const Camera* own = top.FindInChildren<Camera>()) { // cutscenes have their own camera
        position = own->Object().Position();
        // Any point ahead will do, as only the direction from `position` is used.
        seen = position + own->Object().Forward();
        fov = own->Fov();
    }
    const Matrix eye = Matrix::Of(position, LookRotation(seen - position));
    // The angle is vertical: 60 degrees gives about 0.577. The width follows from the shape of the
    // view, so 400 x 800 sees half as far sideways as upwards.
    const float up = std::tan(Radians(fov) / 2);
    const Vec2 size = view.Size();
    inner.MakeRoomForModelView(size, m_Samples);
    const ScreenMatrix toScreen = ScreenMatrix::Perspective(eye, {up * size.X / size.Y, up}, 0.1f, 100);
    // Light from the upper left of the picture, like on portraits.
    Environment environment;
    environment.Ambient = {0.56f, 0.58f, 0.68f, 1};
    // Far beyond the far plane at 100, so that fog does not reach the model.
    environment.FogFrom = 1000;
    inner.ModelViews->Begin(size);
    const PixelRect part{0, 0, int(size.X), int(size.Y)};
    // Limits clearing to the part this view uses, as the shared target may be larger.
    SetScissor(&part);
    Clear(&view.m_Background);
    SetScissor(nullptr);
    // The direction is given relative to the eye: left, up and back towards the viewer. Turning it
    // with the eye lights a model the same from every side.
    inner.DrawWithoutShadows(top, eye, toScreen, environment,
                             {Normalize(eye.TransformDirection({-0.5f, 0.8f, -0.7f})), {1, 0.93f, 0.82f, 1}});
    inner.ModelViews->Finish();
    // Copy the result at once, because the next view draws over the shared target.
    view.m_Picture->Begin();
    inner.DrawFullscreen(The<Programs>().GetImageEffect("Upright"), *inner.ModelViews->Picture());
}

// Draws into the current target without clearing it, using the default sun. The caller's matrix
// alone decides the projection; `eye` supplies only the position for the shaders and for sorting.
void Drawing::DrawAlone(const SceneObject& object, const ScreenMatrix& toScreen, Vec3 eye)
{
    if (!HasDisplay()) return;
    Matrix from;
    from.Position = eye;
    m_Inner->DrawWithoutShadows(object, from, toScreen, m_Environment, {});
}

}
