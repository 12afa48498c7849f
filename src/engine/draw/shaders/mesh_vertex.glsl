// Vertex shader of meshes: static, skinned or in crowds.
layout(location = 0) in vec3 VertexPosition;
layout(location = 1) in vec3 VertexNormal;
// Shared by all vertices at the same position, so that outlines have no gaps.
layout(location = 2) in vec3 OutlineNormal;
layout(location = 3) in vec4 VertexColor;
layout(location = 4) in vec2 VertexUv;
layout(location = 5) in vec4 BoneIndices;
layout(location = 6) in vec4 BoneWeights;
out vec3 Position;
out vec3 Normal;
out vec3 Local;
out vec4 Color;
out vec2 Uv;
out vec4 Crowd;    // frozen, blood, glow, variant

#ifdef SKINNED
layout(std140) uniform Skin { vec4 BoneRows[384]; };
void Move(inout vec4 position, inout vec3 normal)
{
    vec4 rows[3] = vec4[3](vec4(0.0), vec4(0.0), vec4(0.0));
    for (int i = 0; i < 4; ++i) {
        int bone = int(BoneIndices[i]) * 3;
        for (int row = 0; row < 3; ++row) rows[row] += BoneRows[bone + row] * BoneWeights[i];
    }
    position.xyz = vec3(dot(rows[0], position), dot(rows[1], position), dot(rows[2], position));
    normal = vec3(dot(rows[0].xyz, normal), dot(rows[1].xyz, normal), dot(rows[2].xyz, normal));
}
#endif
#ifdef BAKED
layout(location = 7) in vec4 Row0;
layout(location = 8) in vec4 Row1;
layout(location = 9) in vec4 Row2;
layout(location = 10) in vec4 Frames; // current frame, previous frame, blend weight, frozen
layout(location = 11) in vec4 Appearance; // blood, glow, variant, index of the variant
uniform highp sampler2D _boneTexture;
void AddFrame(int frame, float share, inout vec4 rows[3])
{
    ivec2 block = ivec2(frame % 84 * 12, frame / 84 * 6);
    for (int i = 0; i < 4; ++i) {
        if (BoneWeights[i] == 0.0) break;
        int bone = int(BoneIndices[i]);
        ivec2 at = block + ivec2(bone % 4 * 3, bone / 4);
        for (int row = 0; row < 3; ++row)
            rows[row] += texelFetch(_boneTexture, at + ivec2(row, 0), 0) * (BoneWeights[i] * share);
    }
}
void Move(inout vec4 position, inout vec3 normal)
{
    if (Frames.x >= 0.0) {
        vec4 rows[3] = vec4[3](vec4(0.0), vec4(0.0), vec4(0.0));
        float share = Frames.y < 0.0 ? 1.0 : clamp(Frames.z, 0.0, 1.0);
        AddFrame(int(Frames.x), share, rows);
        if (share < 1.0) AddFrame(int(Frames.y), 1.0 - share, rows);
        position.xyz = vec3(dot(rows[0], position), dot(rows[1], position), dot(rows[2], position));
        normal = vec3(dot(rows[0].xyz, normal), dot(rows[1].xyz, normal), dot(rows[2].xyz, normal));
    }
    position.xyz = vec3(dot(Row0, position), dot(Row1, position), dot(Row2, position));
    normal = vec3(dot(Row0.xyz, normal), dot(Row1.xyz, normal), dot(Row2.xyz, normal));
}
#else
uniform mat4 ToWorld;
#endif

vec3 Bent(vec3 position)
{
    if (BEND_ON == 0.0) return position;
    vec2 offset = position.xz - Eye.xz;
    return position + _Bend.xyz * dot(offset, offset) * 0.001;
}

#if defined(STILL) && defined(LIT)
vec3 Swayed(vec3 position, float share) // moves plants and cloth in the wind
{
    float time = Eye.w + position.x * 0.13 + position.z * 0.09;
    float gust = 0.35 + 0.4 * sin(time * 1.1) * sin(time * 0.37) + 0.25 * sin(time * 3.1 + position.y * 2.0 + position.x);
    return position + _windDir.xyz * gust * _WindPow * share;
}
#endif

#ifdef OUTLINE
uniform float _Outline; // pixels, on a screen 1440 high
void Widen()
{
    vec4 tip = ToScreen * vec4(Position + normalize(Normal) * 0.05, 1.0);
    vec2 offset = tip.xy / tip.w - gl_Position.xy / gl_Position.w;
    offset *= Screen.xy;
    float size = length(offset);
    if (size < 0.0001) return;
    gl_Position.xy += offset / size * _Outline * Screen.y / 1440.0 * 2.0 * Screen.zw * gl_Position.w;
    gl_Position.z += 0.0004 * gl_Position.w;
}
#endif

void main()
{
    vec4 position = vec4(VertexPosition, 1.0);
#ifdef OUTLINE
    vec3 normal = OutlineNormal;
#else
    vec3 normal = VertexNormal;
#endif
    Local = VertexPosition;
    Color = VertexColor;
    Uv = VertexUv;
    Crowd = vec4(0.0);
#if defined(SKINNED) || defined(BAKED)
    Move(position, normal);
#endif
#ifdef BAKED
    Crowd = vec4(Frames.w, Appearance.x, Appearance.y, Appearance.z * (Appearance.w + 1.0));
#else
    position = ToWorld * position;
    normal = mat3(ToWorld) * normal;
#endif
#if defined(STILL) && defined(LIT)
    if (BoneWeights.y > 0.0) position.xyz = Swayed(position.xyz, BoneWeights.y * length(ToWorld[1].xyz));
#endif
    position.xyz = Bent(position.xyz);
    Position = position.xyz;
    Normal = normal;
#ifdef SHADOW_CASTER
    gl_Position = ToShadowMap * position;
#else
    gl_Position = ToScreen * position;
#endif
#ifdef OUTLINE
    Widen();
#endif
}
