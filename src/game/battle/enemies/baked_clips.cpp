/*
 * Turns a model's clips into frames of bone matrices in a texture, and writes and reads the result
 * as a binary file. BakeClips samples the clips, WriteBytesData stores them, and ParseBytesData
 * restores and checks them. The format has no field names, so the writer and the parser must
 * handle the same fields in the same order and sizes. Baking and parsing both finish the clip list
 * by sorting it by name hash, which is not stored but calculated again.
 */
#include "game/battle/enemies/baked_clips.h"

#include "engine/base/text.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <map>

namespace game {

using engine::Fail;

namespace {

// Files with baked clips contain little-endian numbers, which are copied without conversion.
static_assert(std::endian::native == std::endian::little);

// Takes values from the front of a view, which gets shorter with each read. The bytes belong to
// the caller and must outlive the reader. Every read passes through Bytes, so data that is too
// short ends in Fail and not in a read past the end.
struct Reader {
    std::string_view Remaining;

    std::string_view Bytes(size_t count)
    {
        if (count > Remaining.size()) Fail("the file ends too early");
        const auto bytes = Remaining.substr(0, count);
        Remaining.remove_prefix(count);
        return bytes;
    }
    template <class T>
    T Raw()
    {
        T value;
        // Copied because the position in the file need not be aligned for T.
        std::memcpy(&value, Bytes(sizeof value).data(), sizeof value);
        return value;
    }
    int Int() { return Raw<int32_t>(); }
    float Float() { return Raw<float>(); }
    bool Bool() { return Raw<uint8_t>() != 0; }
    int Count(size_t sizeOfOne, const char* itemName)
    {
        const int count = Int();
        // sizeOfOne is a lower limit for the size of one item. Checking against the remaining
        // bytes stops a damaged count before the caller reserves memory for it: with 100 bytes
        // left and 15 per item, at most 6 are accepted.
        if (count < 0 || size_t(count) > Remaining.size() / sizeOfOne)
            Fail("invalid number of {0}: {1}", itemName, count);
        return count;
    }
    // The length comes in groups of 7 bits, lowest first; a set high bit means that another group
    // follows. The bytes AC 02 give 44 + 2 × 128 = 300. Five groups are enough for 32 bits, so a
    // sixth is refused.
    std::string Text()
    {
        uint32_t length = 0;
        for (int shift = 0;; shift += 7) {
            if (shift > 28) Fail("a text has an invalid length");
            const auto part = Raw<uint8_t>();
            length |= uint32_t(part & 0x7F) << shift;
            if (!(part & 0x80)) break;
        }
        return std::string(Bytes(length));
    }
    engine::Vec3 Vector()
    {
        const float x = Float(), y = Float(), z = Float();
        return {x, y, z};
    }
};

struct Writer {
    std::string Out;

    template <class T>
    void Raw(T value)
    {
        Out.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void Int(int value) { Raw(int32_t(value)); }
    void Count(size_t count) { Int(int(count)); }
    void Text(const std::string& text)
    {
        auto length = uint32_t(text.size());
        // The cast keeps the low 7 bits and the marker for a further byte. A length of 300 is
        // written as AC 02, as Reader::Text expects.
        for (; length >= 0x80; length >>= 7) Raw(uint8_t(length | 0x80));
        Raw(uint8_t(length));
        Out += text;
    }
};

void SortClips(std::vector<AnimationInfo>& clips) // sorted by hash, so that binary search can find them
{
    // Different names can have the same hash; a stable sort keeps such clips in their previous
    // order.
    std::stable_sort(clips.begin(), clips.end(), [](const AnimationInfo& a, const AnimationInfo& b) {
        return a.animationNameHash < b.animationNameHash;
    });
}

uint16_t ToHalf(float value)
{
    const auto bits = std::bit_cast<uint32_t>(value);
    const auto sign = uint16_t(bits >> 16 & 0x8000);
    const int exponent = int(bits >> 23 & 0xFF) - 112;
    const uint32_t fraction = bits & 0x7FFFFF;
    // Infinity and NaN end here too, as their exponent field of 255 becomes 143.
    if (exponent >= 31) return uint16_t(sign | 0x7BFF); // too large: use the largest half float
    if (exponent <= 0) {
        // Below half of the smallest half float, only a zero with the sign remains.
        if (exponent < -10) return sign;
        // Small values have no implied leading 1 in the result, so it is added here and shifted
        // along with the fraction. Adding half of the last place before the shift rounds to the
        // nearest value.
        const uint32_t whole = fraction | 0x800000;
        const int shift = 14 - exponent;
        return uint16_t(sign | ((whole + (1u << (shift - 1))) >> shift));
    }
    // The parts are added, not combined with "or", so that a fraction that rounds up to 1024
    // carries into the exponent: a value just below 2 becomes 0x4000, which is 2.
    return uint16_t(sign + (uint32_t(exponent) << 10) + ((fraction + 0x1000) >> 13));
}

}

// The 32-bit FNV-1a hash. The result can be negative, and SortClips compares signed values, so a
// binary search has to do the same.
int AnimationNameHash(std::string_view name)
{
    uint32_t hash = 2166136261u;
    for (const char c : name) hash = (hash ^ uint8_t(c)) * 16777619u;
    return int(hash);
}

BakedModel ParseBytesData(const std::string& name, std::string_view bytes)
{
    Reader r{bytes};
    BakedModel model;
    auto& clips = model.Clips.listAniInfo;
    clips.resize(size_t(r.Count(30, "clips")));
    for (AnimationInfo& clip : clips) {
        clip.animationName = r.Text();
        clip.animationNameHash = AnimationNameHash(clip.animationName);
        clip.animationIndex = r.Int();
        clip.textureIndex = r.Int();
        clip.totalFrame = r.Int();
        clip.fps = r.Int();
        clip.rootMotion = r.Bool();
        clip.wrapMode = WrapMode(r.Int());
        // AnimController divides by fps, so 0 must not get past this check.
        if (clip.totalFrame < 1 || clip.fps < 1 || clip.animationIndex < 0)
            Fail("clip {0}: invalid frames: {1} frames, {2} per second, first frame {3}", clip.animationName,
                 clip.totalFrame, clip.fps, clip.animationIndex);
        if (clip.rootMotion) {
            // Each frame has two vectors of three floats, 24 bytes. Checked before the loop, so
            // that a damaged frame count fails before the lists grow.
            if (size_t(clip.totalFrame) > r.Remaining.size() / 24) Fail("the file ends too early");
            for (int i = 0; i < clip.totalFrame; ++i) {
                clip.velocity.push_back(r.Vector());
                clip.angularVelocity.push_back(r.Vector());
            }
        }
        // An event takes at least 15 bytes: three numbers of 4 bytes and three texts with at least
        // a length byte each.
        clip.eventList.resize(size_t(r.Count(15, "events")));
        for (AnimationEvent& event : clip.eventList) {
            event.function = r.Text();
            event.floatParameter = r.Float();
            event.intParameter = r.Int();
            event.stringParameter = r.Text();
            event.time = r.Float();
            event.objectParameter = r.Text();
        }
    }
    SortClips(clips);

    if (r.Bool()) {
        ExtraBoneInfo extra;
        // At least 65 bytes per bone: the length byte of its name and 16 floats. All names come
        // first, then all matrices.
        extra.extraBone.resize(size_t(r.Count(65, "extra bones")));
        for (std::string& bone : extra.extraBone) bone = r.Text();
        extra.extraBindPose.resize(extra.extraBone.size());
        for (auto& matrix : extra.extraBindPose) matrix = r.Raw<std::array<float, 16>>();
        model.Clips.extraBoneInfo = std::move(extra);
    }

    AnimationTexture& texture = model.Texture;
    texture.name = name;
    texture.boneTexture.resize(size_t(r.Count(1, "bone textures")));
    texture.blockWidth = r.Int();
    texture.blockHeight = r.Int();
    if (texture.blockWidth < 1 || texture.blockHeight < 1)
        Fail("invalid frame size: {0} × {1} texels", texture.blockWidth, texture.blockHeight);
    for (BoneTexture& picture : texture.boneTexture) {
        picture.Width = r.Int();
        picture.Height = r.Int();
        picture.Texels = r.Bytes(size_t(r.Count(1, "bytes in a bone texture")));
        // A texel has 8 bytes, so a picture of 1008 × 6 texels must have 48384.
        if (picture.Width < 1 || picture.Height < 1 ||
            uint64_t(picture.Width) * uint64_t(picture.Height) * 8 != picture.Texels.size())
            Fail("bone texture of {0} × {1} texels: invalid size of {2} bytes", picture.Width, picture.Height,
                 picture.Texels.size());
    }
    // Possible only now, because the textures follow the clips in the file.
    for (const AnimationInfo& clip : clips) {
        if (clip.textureIndex < 0 || size_t(clip.textureIndex) >= texture.boneTexture.size())
            Fail("clip {0}: bone texture {1} does not exist", clip.animationName, clip.textureIndex);
        const BoneTexture& picture = texture.boneTexture[size_t(clip.textureIndex)];
        const int64_t frames =
            int64_t(picture.Width / texture.blockWidth) * int64_t(picture.Height / texture.blockHeight);
        // A picture of 1008 × 12 texels with frames of 12 × 6 holds 84 × 2 = 168 frames. A clip of
        // 20 frames that starts at 150 would need 170 and is refused.
        if (int64_t(clip.animationIndex) + clip.totalFrame > frames)
            Fail("clip {0}: frames outside its bone texture", clip.animationName);
    }
    return model;
}

std::shared_ptr<BakedModel> BakedModel::Read(const std::string& name, std::string_view bytes)
{
    const size_t slash = name.rfind('/') + 1; // 0 if the name has no folder
    // "models/wolf.bytes" becomes "wolf". Without an extension the count turns out huge, and
    // substr stops at the end of the name.
    return std::make_shared<BakedModel>(ParseBytesData(name.substr(slash, name.rfind('.') - slash), bytes));
}

std::string WriteBytesData(const BakedModel& model)
{
    Writer w;
    w.Count(model.Clips.listAniInfo.size());
    for (const AnimationInfo& clip : model.Clips.listAniInfo) {
        w.Text(clip.animationName);
        for (const int value : {clip.animationIndex, clip.textureIndex, clip.totalFrame, clip.fps}) w.Int(value);
        w.Raw(uint8_t(clip.rootMotion));
        w.Int(int(clip.wrapMode));
        // No count is written for root motion, since the parser expects totalFrame pairs. Both
        // lists must therefore have exactly that length.
        for (size_t i = 0; clip.rootMotion && i < clip.velocity.size(); ++i) {
            // Copies the vector's bytes as they are, which the parser reads back as three floats.
            w.Raw(clip.velocity[i]);
            w.Raw(clip.angularVelocity[i]);
        }
        w.Count(clip.eventList.size());
        for (const AnimationEvent& event : clip.eventList) {
            w.Text(event.function);
            w.Raw(event.floatParameter);
            w.Int(event.intParameter);
            w.Text(event.stringParameter);
            w.Raw(event.time);
            w.Text(event.objectParameter);
        }
    }
    const auto& extra = model.Clips.extraBoneInfo;
    w.Raw(uint8_t(extra.has_value()));
    if (extra) {
        // One count serves both lists, so there must be as many matrices as names.
        w.Count(extra->extraBone.size());
        for (const std::string& bone : extra->extraBone) w.Text(bone);
        for (const auto& matrix : extra->extraBindPose) w.Raw(matrix);
    }
    w.Count(model.Texture.boneTexture.size());
    w.Int(model.Texture.blockWidth);
    w.Int(model.Texture.blockHeight);
    for (const BoneTexture& picture : model.Texture.boneTexture) {
        w.Int(picture.Width);
        w.Int(picture.Height);
        w.Count(picture.Texels.size());
        w.Out += picture.Texels;
    }
    return w.Out;
}

BakedModel BakeClips(const engine::ModelData& model, const std::string& name)
{
    if (model.Bones.size() > size_t(MaxBakedBones))
        Fail("a model with baked clips can have at most {0} bones, this one has {1}", MaxBakedBones,
             model.Bones.size());
    BakedModel baked;
    std::vector<std::string> frames;               // for each frame: the matrices of all bones
    std::map<std::string, int, std::less<>> known; // matrices of a clip → index of its first frame
    engine::Pose pose, modelPose;
    for (const engine::ClipData& clip : model.Clips) {
        AnimationInfo info;
        info.animationName = clip.Name;
        info.animationNameHash = AnimationNameHash(clip.Name);
        info.fps = BakedFramesPerSecond;
        // 0.5 seconds give 15 frames. At least 2 are needed, because the times below are divided
        // by the number of frames minus 1.
        info.totalFrame = std::max(int(std::lround(clip.Seconds * BakedFramesPerSecond)), 2);
        info.wrapMode = clip.Loops ? WrapMode::Loop : WrapMode::Once;
        const float last = float(info.totalFrame - 1);
        std::vector<std::string> own;
        std::string all;
        for (int frame = 0; frame < info.totalFrame; ++frame) {
            // Starts each frame from the rest pose, so that nothing from the previous frame or
            // clip is left where the clip sets no value.
            RestPose(model, pose);
            // The first frame shows the clip's start and the last one its exact end: a clip of 1
            // second has 30 frames, 1/29 second apart.
            SamplePose(clip, clip.Seconds * float(frame) / last, pose);
            ToModelSpace(model, pose, modelPose);
            std::string texels;
            for (size_t bone = 0; bone < modelPose.size(); ++bone) {
                const engine::Matrix m = SkinMatrix(model.Bones[bone], modelPose[bone]);
                // The matrix's three rows, each with the X, Y and Z axes' component and then the
                // position's. As half floats they take 24 bytes per bone, or 3 texels.
                for (const float value : {m.X.X, m.Y.X, m.Z.X, m.Position.X, m.X.Y, m.Y.Y, m.Z.Y, m.Position.Y, m.X.Z,
                                          m.Y.Z, m.Z.Z, m.Position.Z}) {
                    const uint16_t half = ToHalf(value);
                    texels.append(reinterpret_cast<const char*>(&half), 2);
                }
            }
            all += texels;
            own.push_back(std::move(texels));
        }
        // The bytes of the whole clip are the key. If they are new, the clip starts at the current
        // end of the frame list; otherwise it gets the first frame of the earlier clip, and
        // nothing is added.
        const auto [entry, isNew] = known.try_emplace(std::move(all), int(frames.size()));
        if (isNew) frames.insert(frames.end(), own.begin(), own.end());
        info.animationIndex = entry->second;
        // Scales the times of the events, because the last baked frame already shows the end of the clip.
        for (const engine::ClipEvent& event : clip.Events)
            info.eventList.push_back(
                {event.Call, event.Text, "", event.Int, event.Float, event.Time * last / float(info.totalFrame)});
        baked.Clips.listAniInfo.push_back(std::move(info));
    }

    // Changing the order is harmless to animationIndex, which counts frames and not clips.
    SortClips(baked.Clips.listAniInfo);

    AnimationTexture& texture = baked.Texture;
    texture.name = name;
    texture.blockWidth = BakedBlockWidth;
    texture.blockHeight = BakedBlockHeight;
    BoneTexture picture;
    // Rounds up: 100 frames give (100 + 83) / 84 = 2 rows.
    const int rows = (int(frames.size()) + BakedFramesInRow - 1) / BakedFramesInRow;
    picture.Width = BakedFramesInRow * BakedBlockWidth;
    // A model without clips still gets one row, because ParseBytesData refuses a height of 0.
    picture.Height = std::max(rows, 1) * BakedBlockHeight;
    picture.Texels.assign(size_t(picture.Width) * size_t(picture.Height) * 8, '\0');
    for (int frame = 0; frame < int(frames.size()); ++frame) {
        for (int bone = 0; bone < int(model.Bones.size()); ++bone) {
            // Frame 85, bone 6: x = 1 × 12 + 2 × 3 = 18 and y = 1 × 6 + 1 = 7. A bone's 3 texels
            // lie side by side, so one copy of 24 bytes moves its whole matrix.
            const int x = frame % BakedFramesInRow * BakedBlockWidth + bone % 4 * 3;
            const int y = frame / BakedFramesInRow * BakedBlockHeight + bone / 4;
            std::memcpy(&picture.Texels[size_t(y * picture.Width + x) * 8], &frames[size_t(frame)][size_t(bone) * 24],
                        24);
        }
    }
    // The only picture, which fits the textureIndex of 0 that the clips above keep by default.
    texture.boneTexture.push_back(std::move(picture));
    return baked;
}

}
