// Vertex shader of meshes: static, skinned or in crowds.
layout(location = 0) in vec3 CornerPlace;
layout(location = 1) in vec3 CornerNormal;
// Shared by all corners at the same position, so that outlines have no gaps.
layout(location = 2) in vec3 CornerSmooth;
layout(location = 3) in vec4 CornerColour;
layout(location = 4) in vec2 CornerUv;
layout(location = 5) in vec4 CornerBones;
layout(location = 6) in vec4 CornerWeights;
out vec3 Place;
out vec3 Normal;
out vec3 Local;
out vec4 Colour;
out vec2 Uv;
out vec4 Crowd;    // frozen, blood, glow, variant

#ifdef SKINNED
layout(std140) uniform Skin { vec4 BoneRows[384]; };
void Move(inout vec4 place, inout vec3 normal)
{
    vec4 rows[3] = vec4[3](vec4(0.0), vec4(0.0), vec4(0.0));
    for (int i = 0; i < 4; ++i) {
        int bone = int(CornerBones[i]) * 3;
        for (int row = 0; row < 3; ++row) rows[row] += BoneRows[bone + row] * CornerWeights[i];
    }
    place.xyz = vec3(dot(rows[0], place), dot(rows[1], place), dot(rows[2], place));
    normal = vec3(dot(rows[0].xyz, normal), dot(rows[1].xyz, normal), dot(rows[2].xyz, normal));
}
#endif
#ifdef BAKED
layout(location = 7) in vec4 Row0;
layout(location = 8) in vec4 Row1;
layout(location = 9) in vec4 Row2;
layout(location = 10) in vec4 Frames; // current frame, previous frame, blend weight, frozen
layout(location = 11) in vec4 Looks; // blood, glow, variant, index of the variant
uniform highp sampler2D _boneTexture;
void AddFrame(int frame, float share, inout vec4 rows[3])
{
    ivec2 block = ivec2(frame % 84 * 12, frame / 84 * 6);
    for (int i = 0; i < 4; ++i) {
        if (CornerWeights[i] == 0.0) break;
        int bone = int(CornerBones[i]);
        ivec2 at = block + ivec2(bone % 4 * 3, bone / 4);
        for (int row = 0; row < 3; ++row)
            rows[row] += texelFetch(_boneTexture, at + ivec2(row, 0), 0) * (CornerWeights[i] * share);
    }
}
void Move(inout vec4 place, inout vec3 normal)
{
    if (Frames.x >= 0.0) {
        vec4 rows[3] = vec4[3](vec4(0.0), vec4(0.0), vec4(0.0));
        float share = Frames.y < 0.0 ? 1.0 : clamp(Frames.z, 0.0, 1.0);
        AddFrame(int(Frames.x), share, rows);
        if (share < 1.0) AddFrame(int(Frames.y), 1.0 - share, rows);
        place.xyz = vec3(dot(rows[0], place), dot(rows[1], place), dot(rows[2], place));
        normal = vec3(dot(rows[0].xyz, normal), dot(rows[1].xyz, normal), dot(rows[2].xyz, normal));
    }
    place.xyz = vec3(dot(Row0, place), dot(Row1, place), dot(Row2, place));
    normal = vec3(dot(Row0.xyz, normal), dot(Row1.xyz, normal), dot(Row2.xyz, normal));
}
#else
uniform mat4 ToWorld;
#endif

vec3 Bent(vec3 place)
{
    if (BEND_ON == 0.0) return place;
    vec2 way = place.xz - Eye.xz;
    return place + _Bend.xyz * dot(way, way) * 0.001;
}

#if defined(STILL) && defined(LIT)
vec3 Swayed(vec3 place, float share) // moves plants and cloth in the wind
{
    float time = Eye.w + place.x * 0.13 + place.z * 0.09;
    float gust = 0.35 + 0.4 * sin(time * 1.1) * sin(time * 0.37) + 0.25 * sin(time * 3.1 + place.y * 2.0 + place.x);
    return place + _windDir.xyz * gust * _WindPow * share;
}
#endif

#ifdef OUTLINE
uniform float _Outline; // pixels, on a screen 1440 high
void Widen()
{
    vec4 tip = ToScreen * vec4(Place + normalize(Normal) * 0.05, 1.0);
    vec2 way = tip.xy / tip.w - gl_Position.xy / gl_Position.w;
    way *= Screen.xy;
    float size = length(way);
    if (size < 0.0001) return;
    gl_Position.xy += way / size * _Outline * Screen.y / 1440.0 * 2.0 * Screen.zw * gl_Position.w;
    gl_Position.z += 0.0004 * gl_Position.w;
}
#endif

void main()
{
    vec4 place = vec4(CornerPlace, 1.0);
#ifdef OUTLINE
    vec3 normal = CornerSmooth;
#else
    vec3 normal = CornerNormal;
#endif
    Local = CornerPlace;
    Colour = CornerColour;
    Uv = CornerUv;
    Crowd = vec4(0.0);
#if defined(SKINNED) || defined(BAKED)
    Move(place, normal);
#endif
#ifdef BAKED
    Crowd = vec4(Frames.w, Looks.x, Looks.y, Looks.z * (Looks.w + 1.0));
#else
    place = ToWorld * place;
    normal = mat3(ToWorld) * normal;
#endif
#if defined(STILL) && defined(LIT)
    if (CornerWeights.y > 0.0) place.xyz = Swayed(place.xyz, CornerWeights.y * length(ToWorld[1].xyz));
#endif
    place.xyz = Bent(place.xyz);
    Place = place.xyz;
    Normal = normal;
#ifdef SILHOUETTE
    gl_Position = ToSilhouette * place;
#else
    gl_Position = ToScreen * place;
#endif
#ifdef OUTLINE
    Widen();
#endif
}
