/*
 * Collects what one camera is to draw, then sorts and draws it. Begin must come first: it empties
 * the list, stores the eye used for sorting distances and derives the planes that Sees tests. The
 * Add methods and AddFlat only record items, and these point to the caller's meshes, materials and
 * matrices, which must therefore last until Draw. Draw puts the items in order, sends meshes
 * through DrawMesh and SetValues, and joins neighbouring rectangles into shared draw calls.
 */
#include "engine/draw/draw_list.h"

#include "engine/base/log.h"
#include "engine/base/services.h"

namespace engine {

namespace {
Vec4 Row(const Matrix& m, int row) // returns row 0, 1 or 2 of `m`, whose columns are X, Y, Z and Position
{
    switch (row) {
    case 0: return {m.X.X, m.Y.X, m.Z.X, m.Position.X};
    case 1: return {m.X.Y, m.Y.Y, m.Z.Y, m.Position.Y};
    default: return {m.X.Z, m.Y.Z, m.Z.Z, m.Position.Z};
    }
}
}

Vec4 ScreenMatrix::TransformPoint(Vec3 p) const
{
    const auto row = [&](const Vec4& r) { return r.X * p.X + r.Y * p.Y + r.Z * p.Z + r.W; };
    return {row(Rows[0]), row(Rows[1]), row(Rows[2]), row(Rows[3])};
}

// The last row is the distance ahead of the eye, so dividing by W shrinks far objects and puts the
// picture edges at -1 and 1. Depth also runs from -1 to 1: with near 1 and far 3, `ahead` is 2 * z
// - 3, which gives -1 / 1 = -1 at the near plane and 3 / 3 = 1 at the far one. `far` must differ
// from `near`.
ScreenMatrix ScreenMatrix::Perspective(const Matrix& eye, Vec2 slope, float near, float far)
{
    const Matrix local = eye.Inverse();
    Vec4 ahead = Row(local, 2) * ((far + near) / (far - near));
    ahead.W -= 2 * far * near / (far - near);
    return {{Row(local, 0) * (1 / slope.X), Row(local, 1) * (1 / slope.Y), ahead, Row(local, 2)}};
}

// W stays 1, so size does not depend on distance. With near 1 and far 3, depth is z - 2, which is
// -1 at the near plane and 1 at the far one.
ScreenMatrix ScreenMatrix::Orthographic(const Matrix& eye, Vec2 half, float near, float far)
{
    const Matrix local = eye.Inverse();
    Vec4 ahead = Row(local, 2) * (2 / (far - near));
    ahead.W -= (far + near) / (far - near);
    return {{Row(local, 0) * (1 / half.X), Row(local, 1) * (1 / half.Y), ahead, {0, 0, 0, 1}}};
}

void DrawList::Begin(const Matrix& eye, const ScreenMatrix& toScreen)
{
    m_Items.clear();
    m_Flat.clear();
    m_Eye = eye;
    m_ToScreen = toScreen;
    const auto& rows = toScreen.Rows;
    // A point is in the picture when X and Y lie between -W and W, so W + X and W - X must both be
    // at least 0, and likewise for Y.
    m_Planes[0] = rows[3] + rows[0];
    m_Planes[1] = rows[3] - rows[0];
    m_Planes[2] = rows[3] + rows[1];
    m_Planes[3] = rows[3] - rows[1];
    // This is the near plane. There is no far plane here, so Sees also accepts objects beyond the
    // far distance.
    m_Planes[4] = rows[3] + rows[2];
    // Scale each normal to length 1, so that Sees can compare the result with a radius in world
    // units. The lower limit avoids a division by zero.
    for (Vec4& plane : m_Planes) plane = plane * (1 / std::max(Length(Vec3{plane.X, plane.Y, plane.Z}), 1e-6f));
}

// Returns false only if the sphere lies entirely behind one plane. A sphere outside a corner of
// the picture can still pass, which costs a needless draw but never drops a visible object.
bool DrawList::Sees(Vec3 centre, float radius) const
{
    for (const Vec4& plane : m_Planes) {
        if (plane.X * centre.X + plane.Y * centre.Y + plane.Z * centre.Z + plane.W < -radius) return false;
    }
    return true;
}

void DrawList::Add(const Mesh& mesh, const Material& material, const Properties* overrides, const Matrix& transform,
                   std::span<const Matrix> skin)
{
    static const Name fade{"_FadeAlpha"};
    // Only the overrides are asked here; a `_FadeAlpha` value in the material itself does not
    // remove the object.
    const Value* share = overrides ? overrides->Find(fade) : nullptr;
    if (share && share->Float() <= 0) return; // skip a fully transparent object: it would still cover other objects

    Item item;
    item.Material = &material;
    item.Overrides = overrides;
    item.Mesh = &mesh;
    item.Transform = transform;
    item.SkinMatrices = skin;
    item.Queue = material.Info().Queue;
    // Measured along the view direction, not in a straight line: with the eye at the origin
    // looking along Z, a centre at (3, 0, 4) has distance 4, not 5.
    item.Distance = Dot(transform.TransformPoint(mesh.Centre()) - m_Eye.Position, m_Eye.Z);
    m_Items.push_back(item);
}

void DrawList::Add(const Mesh& mesh, const Material& material, std::span<const CrowdInstance> instances)
{
    // DrawMesh recognises a crowd by its instances, so an empty one would be drawn as a single
    // plain mesh.
    if (instances.empty()) return;
    Item item;
    item.Material = &material;
    item.Mesh = &mesh;
    item.Crowd = instances;
    item.Queue = material.Info().Queue - 2; // draw crowds before the shader HiddenLine and before single figures
    m_Items.push_back(item);
}

FlatVertex* DrawList::AddFlat(const Material& material, const Texture* texture, int rectangles, Vec3 middle)
{
    Item item;
    item.Material = &material;
    item.Picture = texture;
    item.Queue = material.Info().Queue;
    // Counted in rectangles, and read before the resize below: with 8 vertices stored, First is 2
    // and the caller gets a pointer to vertex 8.
    item.First = int(m_Flat.size() / 4);
    item.Count = rectangles;
    item.Distance = Dot(middle - m_Eye.Position, m_Eye.Z);
    m_Items.push_back(item);
    m_Flat.resize(m_Flat.size() + size_t(rectangles) * 4);
    return &m_Flat[size_t(item.First) * 4];
}

// Looks up each value that the shader declares: first in the item's overrides, then in the
// material, then in the shader's defaults. Values that the shader does not declare are not passed
// on.
void DrawList::SetValues(Program& program, const Item& item, const ShaderInfo& shader)
{
    // DrawMesh uses texture units 0, 1 and 13 to 15 itself, which leaves 2 to 12 for the shader's
    // own textures.
    int unit = 2;
    for (const auto& [name, standard] : shader.Defaults) {
        const Value* value = item.Overrides ? item.Overrides->Find(name) : nullptr;
        if (!value) value = item.Material->OwnValues().Find(name);
        if (!value) value = &standard;
        static const Name actorGrey{"_ActorGray"}, grey{"_Grey"}, isFigure{"_IsFigure"};
        if (value->Texture())
            program.Set(name, *value->Texture(), unit++);
        else if (name == actorGrey) // shaders call this value _Grey, because _ActorGray is also a global value
            program.Set(grey, value->Float());
        else
            program.SetNumbers(name, value->Vector());
    }
}

// The caller must set the draw state first, because one item may be drawn several times with
// different states and passes.
void DrawList::DrawMesh(const Item& item, const ShaderInfo& shader, Pass pass)
{
    if (pass == Pass::Flat) { // shaders of this pass only draw sprites and lines: draw the mesh in its plain colour
        static const Name unlit{"Unlit/Color"};
        return DrawMesh(item, *FindShader(unlit), Pass::Lit);
    }
    // Instances take precedence over skin matrices.
    const Skinning skinning = !item.Crowd.empty()         ? Skinning::Baked
                              : item.SkinMatrices.empty() ? Skinning::None
                                                          : Skinning::Skinned;
    Program& program = The<Programs>().Get(pass, skinning);
    if (!program.IsReady()) return;
    SetValues(program, item, shader);
    // SetValues passes only what `shader` declares, and that may be a replacement for the item's
    // own shader. This value is therefore read from the material directly.
    if (pass == Pass::ShadowCaster) {
        static const Name isFigure{"_IsFigure"};
        program.Set(isFigure, item.Material->Get(isFigure).Float());
    }
    static const Name shadowMap{"ShadowMap"}, softShadowMap{"SoftShadowMap"};
    // A white texture stands in for each missing one, so that every unit has something bound.
    program.Set(shadowMap, m_ShadowMap ? *m_ShadowMap : *Texture::White(), 0);
    program.Set(softShadowMap, m_SoftShadowMap ? *m_SoftShadowMap : *Texture::White(), 13);
    static const Name globals[] = {"_StyleFogTex", "_TrackTex"};
    for (int i = 0; i < 2; ++i) {
        const TextureRef& texture = The<Shaders>().Get(globals[i]).Texture();
        program.Set(globals[i], texture ? *texture : *Texture::White(), 14 + i);
    }
    // Crowds get no ToWorld and no skin block: the instance data goes to the geometry right before
    // the draw, because items with the same mesh share that geometry.
    if (skinning == Skinning::Baked) {
        static const Name boneTexture{"_boneTexture"};
        const TextureRef& texture = item.Material->Get(boneTexture).Texture();
        program.Set(boneTexture, texture ? *texture : *Texture::White(), 1);
        Geometry& corners = item.Mesh->GetCrowdGeometry();
        corners.SetInstances(item.Crowd.data(), int(item.Crowd.size()));
        corners.Draw();
        return;
    }
    static const Name toWorld{"ToWorld"};
    program.Set(toWorld, item.Transform);
    if (skinning == Skinning::Skinned) {
        // Created with the first skinned mesh. Each bone takes three rows, so 384 rows are enough
        // for 128 bones.
        if (!m_Skin) m_Skin = std::make_unique<UniformBlock>(SkinBlock, 384);
        m_SkinRows.clear();
        for (const Matrix& bone : item.SkinMatrices) {
            for (int row = 0; row < 3; ++row) m_SkinRows.push_back(Row(bone, row));
        }
        m_Skin->Set(m_SkinRows);
    }
    item.Mesh->GetGeometry().Draw();
}

// Relies on m_Order, so it may run only after Draw has sorted the items. It picks items by the
// shader name of their own material: Foremost in both cases, Figure only when `isForemostOnly` is
// false.
void DrawList::DrawHidden(Name shaderName, bool isForemostOnly)
{
    static const Name figure{"Figure"}, foremost{"Foremost"};
    const ShaderInfo& shader = *FindShader(shaderName);
    SetDrawState(shader.State);
    for (const int i : m_Order) {
        const Item& item = m_Items[size_t(i)];
        const Name is = item.Material->Info().Name;
        if (item.Mesh && (is == foremost || (is == figure && !isForemostOnly))) DrawMesh(item, shader, shader.Kind);
    }
}

void DrawList::Draw(Name replacement, const std::function<void()>& afterSolid)
{
    if (!HasDisplay()) return;
    const ShaderInfo* other = replacement.IsEmpty() ? nullptr : FindShader(replacement);
    m_Order.resize(m_Items.size());
    for (size_t i = 0; i < m_Order.size(); ++i) m_Order[i] = int(i);
    // Sorts indices, as they are cheaper to move than items. From queue 3000 on, the farthest item
    // comes first, so that nearer ones blend over it: distance 8 is drawn before 3. Equal
    // distances keep the order in which they were added, which std::sort alone does not promise.
    std::sort(m_Order.begin(), m_Order.end(), [this](int left, int right) {
        const Item &a = m_Items[size_t(left)], &b = m_Items[size_t(right)];
        if (a.Queue != b.Queue) return a.Queue < b.Queue;
        if (a.Queue < 3000) { // group solid objects by material and mesh
            if (a.Material != b.Material) return std::less<>()(a.Material, b.Material);
            return std::less<>()(a.Mesh, b.Mesh);
        }
        return a.Distance != b.Distance ? a.Distance > b.Distance : left < right;
    });

    // Indices of all rectangles in drawing order, so that neighbours with the same texture need only one draw call.
    m_Indices.clear();
    for (const int i : m_Order) {
        const Item& item = m_Items[size_t(i)];
        // Count is 0 for meshes, so they add nothing. Rectangle 3 starts at vertex 12 and gives
        // the triangles 12, 13, 14 and 12, 14, 15.
        for (int k = 0; k < item.Count; ++k) {
            const uint32_t first = uint32_t(item.First + k) * 4;
            m_Indices.insert(m_Indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
        }
    }
    if (!m_Indices.empty()) {
        using Type = VertexAttribute::Type;
        if (!m_FlatGeometry) {
            // The last number of each attribute is a byte offset into FlatVertex: Position at 0,
            // Uv at 12, Color at 20 and the bytes from Shape on at 24. Change both together.
            m_FlatGeometry =
                std::make_unique<Geometry>(int(sizeof(FlatVertex)),
                                           std::initializer_list<VertexAttribute>{{0, 3, Type::Float, 0},
                                                                                  {1, 2, Type::Float, 12},
                                                                                  {2, 4, Type::UnitByte, 20},
                                                                                  {3, 4, Type::Byte, 24}},
                                           Usage::OftenChanged);
        }
        m_FlatGeometry->SetVertices(m_Flat.data(), int(m_Flat.size()));
        m_FlatGeometry->SetIndices(m_Indices);
    }

    static const Name showsHidden{"ShowsHidden"}, byHouses{"Hidden"}, byOthers{"HiddenInCrowd"};
    // Number of rectangles passed so far, which is also the position in m_Indices, as both follow
    // m_Order.
    int drawn = 0;
    // Each flag turns false at the first item beyond its queue limit, so each extra step runs at
    // most once per Draw.
    bool isSolid = true, isScenery = true, isCrowd = true;
    for (size_t k = 0; k < m_Order.size();) {
        const Item& item = m_Items[size_t(m_Order[k])];
        if (isSolid && item.Queue >= 3000) {
            isSolid = false;
            if (afterSolid) afterSolid();
        }
        if (isScenery && item.Queue > 2009) {
            isScenery = false;
            if (!other && The<Shaders>().IsOn(showsHidden)) DrawHidden(byHouses, false);
        }
        if (isCrowd && item.Queue > 2012) {
            isCrowd = false;
            if (!other) DrawHidden(byOthers, true);
        }
        const ShaderInfo& shader = other ? *other : item.Material->Info();
        if (item.Mesh) {
            ++k;
            // Transparent meshes cast no shadow. The index has already moved on, so skipping is
            // possible here.
            if (shader.Kind == Pass::ShadowCaster && item.Queue >= 3000) continue;
            if (shader.State.Blend == Blend::Alpha && shader.State.Depth == Depth::Write) {
                // Write depth first, so that a transparent house shows only its nearest walls.
                SetDrawState({Blend::None, Depth::WriteOnly, shader.State.Cull});
                DrawMesh(item, shader, shader.Kind);
            }
            SetDrawState(shader.State);
            DrawMesh(item, shader, shader.Kind);
            static const Name outline{"_Outline"};
            const Value* width = item.Overrides ? item.Overrides->Find(outline) : nullptr;
            if (!other && (width ? *width : item.Material->Get(outline)).Float() > 0) {
                // Without its front faces, the outline does not cover the mesh just drawn.
                SetDrawState({Blend::None, Depth::Write, Cull::Front});
                DrawMesh(item, shader, Pass::Outline);
            }
            continue;
        }
        int count = 0;
        // Extends the run while picture and draw state stay the same; the materials may differ
        // otherwise. The first item always matches itself, so `k` moves on and the outer loop
        // ends.
        for (; k < m_Order.size(); ++k) {
            const Item& next = m_Items[size_t(m_Order[k])];
            if (next.Mesh || next.Picture != item.Picture ||
                next.Material->Info().State != item.Material->Info().State)
                break;
            count += next.Count;
        }
        if (!other) {
            SetDrawState(item.Material->Info().State);
            Program& program = The<Programs>().Get(Pass::Flat, Skinning::None);
            static const Name picture{"_MainTex"};
            program.Set(picture, item.Picture ? *item.Picture : *Texture::White(), 1);
            // Six indices per rectangle: with 5 already passed and 2 in this run, it draws indices
            // 30 to 41.
            m_FlatGeometry->Draw(drawn * 6, count * 6);
        }
        // Also needed when a replacement shader leaves the rectangles out, to stay in step with
        // m_Indices.
        drawn += count;
    }
}

}
