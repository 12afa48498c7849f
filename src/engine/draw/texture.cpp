/*
 * Creates OpenGL textures and the targets that drawing can go to instead of the window. A new
 * texture gets its handle first, then its pixels, then any smaller copies, which are calculated on
 * the CPU; while an asset is being read, the OpenGL calls for this go through FinishOnGameThread.
 * Render targets share `current`, which Begin and BeginWindow set, so that creating or destroying
 * a target can bring back the right framebuffer and viewport. Without a display no OpenGL object
 * is made, but the sizes still work.
 */
#include "engine/draw/texture.h"

#include "engine/base/asset_readers.h"
#include "engine/base/log.h"
#include "engine/base/services.h"

#include <epoxy/gl.h>

namespace engine {

namespace {
struct TexelFormat {
    GLenum Inside, Order, Type;
};
// Uses a texture unit that no program reads (they use 0–15), so that creating a texture between two draw calls does
// not replace a bound one.
void BindForWork(GLuint handle)
{
    glActiveTexture(GL_TEXTURE31);
    glBindTexture(GL_TEXTURE_2D, handle);
}

constexpr size_t UploadBytes = 1 << 20; // maximum size of one upload; takes less than a millisecond

TexelFormat FormatOf(PixelFormat pixelFormat)
{
    switch (pixelFormat) {
    case PixelFormat::Grey: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case PixelFormat::Float: return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
    default: return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
    }
}
// Must agree with FormatOf, because Fill cuts the pixel data into rows with it. Float has four
// half floats of 2 bytes, so 8.
size_t TexelSize(PixelFormat pixelFormat)
{
    return pixelFormat == PixelFormat::Grey ? 1 : pixelFormat == PixelFormat::Color ? 4 : 8;
}
// The target of the last Begin, or null while drawing goes to the window. It does not own the
// target; the destructor of RenderTarget resets it.
RenderTarget* current = nullptr;

// Uploads a rectangle of one mipmap level. Level 0 is the full size, each further level half as large. `data` has no
// gaps between rows.
void Upload(const Texture& texture, PixelFormat pixelFormat, int level, int x, int y, int width, int height,
            const void* data)
{
    const TexelFormat format = FormatOf(pixelFormat);
    BindForWork(texture.Handle());
    glTexSubImage2D(GL_TEXTURE_2D, level, x, y, width, height, format.Order, format.Type, data);
}

// Creates a mipmap level. `data` = null: its pixels are undefined.
void Fill(const Texture& texture, PixelFormat pixelFormat, int level, int width, int height, const void* data)
{
    // Reads the handle when it runs, not when it is created.
    const auto make = [=, &texture](const void* texels) {
        const TexelFormat format = FormatOf(pixelFormat);
        BindForWork(texture.Handle());
        glTexImage2D(GL_TEXTURE_2D, level, GLint(format.Inside), width, height, 0, format.Order, format.Type, texels);
    };
    if (!IsReadingAsset()) return make(data);
    // A background thread is loading this asset, so the game thread must upload the pixels, in several parts.
    FinishOnGameThread([make] { make(nullptr); });
    // A Color texture 1024 pixels wide has rows of 4096 bytes, so one part holds 256 rows; with a
    // height of 600 the parts have 256, 256 and 88 rows. A row larger than UploadBytes still goes
    // up whole, as a part has at least one row.
    const size_t row = size_t(width) * TexelSize(pixelFormat);
    const int rows = int(std::max(UploadBytes / std::max<size_t>(row, 1), size_t(1)));
    for (int y = 0; data && y < height; y += rows) {
        const int count = std::min(rows, height - y);
        const auto* first = static_cast<const uint8_t*>(data) + size_t(y) * row;
        // Each part carries its own copy of its rows, so the upload does not read from `data`.
        FinishOnGameThread([=, &texture, part = std::vector(first, first + size_t(count) * row)] {
            Upload(texture, pixelFormat, level, 0, y, width, count, part.data());
        });
    }
}

// Returns the picture at half its size. Each pixel is the mean of four.
Picture Halved(const uint8_t* pixels, int width, int height)
{
    // Odd sizes round down, but never below 1: 5 × 3 becomes 2 × 1. The last odd column or row is
    // left out.
    Picture half{std::max(width / 2, 1), std::max(height / 2, 1), {}};
    half.Pixels.resize(size_t(half.Width) * size_t(half.Height) * 4);
    // With a width or height of 1 there is no neighbour on that side. An offset of 0 then counts
    // the same pixel twice instead of reading past the end.
    const size_t row = size_t(width) * 4, right = width > 1 ? 4 : 0, below = height > 1 ? row : 0;
    uint8_t* to = half.Pixels.data();
    for (int y = 0; y < half.Height; ++y) {
        const uint8_t* from = pixels + size_t(y) * 2 * row;
        for (int x = 0; x < half.Width; ++x, from += 8) {
            // Adding 2 rounds to the nearest value: 10, 11, 11 and 11 give 45 / 4 = 11, not 10.
            for (size_t i = 0; i < 4; ++i)
                *to++ = uint8_t((from[i] + from[i + right] + from[i + below] + from[i + below + right] + 2) / 4);
        }
    }
    return half;
}
}

Texture::Texture(int width, int height, engine::PixelFormat pixelFormat, const void* data, Filter filter, Wrap wrap)
    : m_Width(width), m_Height(height), m_Format(pixelFormat)
{
    if (!HasDisplay()) return;
    // Calculate the mipmaps here: glGenerateMipmap would block the game thread, for 90 ms with a software driver.
    const bool hasCopies = filter == Filter::Smooth && pixelFormat == engine::PixelFormat::Color && data;
    FinishOnGameThread([=, this] {
        glGenTextures(1, &m_Handle);
        // Smooth needs all mipmap levels, otherwise OpenGL treats the texture as incomplete and
        // does not show its pixels. Grey and Float textures and those without data get no copies,
        // so they use Linear.
        SetFilter(filter == Filter::Smooth && !hasCopies ? Filter::Linear : filter, wrap);
    });
    Fill(*this, pixelFormat, 0, width, height, data);
    if (!hasCopies) return;
    Picture copy = Halved(static_cast<const uint8_t*>(data), width, height);
    // The chain must go down to 1 × 1 to be complete: 8 × 2 is followed by 4 × 1, 2 × 1 and 1 × 1.
    for (int level = 1;; ++level) {
        Fill(*this, pixelFormat, level, copy.Width, copy.Height, copy.Pixels.data());
        if (copy.Width == 1 && copy.Height == 1) break;
        copy = Halved(copy.Pixels.data(), copy.Width, copy.Height);
    }
}

Texture::Texture(const Picture& picture, Filter filter, Wrap wrap)
    : Texture(picture.Width, picture.Height, PixelFormat::Color, picture.Pixels.data(), filter, wrap)
{}

// Calls OpenGL directly, so the last reference must be released on the thread that has the
// context.
Texture::~Texture()
{
    if (m_Handle && HasDisplay()) glDeleteTextures(1, &m_Handle);
}

// Changes level 0 only; the copies of a Smooth texture keep their old pixels. `data` must have the
// pixel format that the texture was created with.
void Texture::Update(int x, int y, int width, int height, const void* data)
{
    if (!m_Handle || width <= 0 || height <= 0) return;
    Upload(*this, m_Format, 0, x, y, width, height, data);
}

// Smooth needs a texture that was created with its copies, since only the constructor falls back
// to Linear. Magnification has no mipmap filter in OpenGL, so there Smooth equals Linear.
void Texture::SetFilter(Filter filter, Wrap wrap)
{
    if (!m_Handle) return;
    const GLint smooth = filter == Filter::Nearest ? GL_NEAREST : GL_LINEAR;
    const GLint edge = wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    BindForWork(m_Handle);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    filter == Filter::Smooth ? GL_LINEAR_MIPMAP_LINEAR : smooth);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
}

std::shared_ptr<Texture> Texture::Read(const std::string&, std::string_view bytes)
{
    return std::make_shared<Texture>(engine::Picture::Read(bytes));
}

const std::shared_ptr<Texture>& Texture::White()
{
    struct One {
        TextureRef Picture = std::make_shared<Texture>(engine::Picture{1, 1, {255, 255, 255, 255}});
    };
    return The<One>().Picture;
}

RenderTarget::RenderTarget(int width, int height, bool hasDepth, int samples, engine::PixelFormat pixelFormat)
{
    // OpenGL ES 3.0 can read half-float textures, but drawing into them needs this extension.
    // Without it the target has 8 bits per channel, which limits its values to 0–1.
    if (pixelFormat == PixelFormat::Float && HasDisplay() && !epoxy_has_gl_extension("GL_EXT_color_buffer_float"))
        pixelFormat = PixelFormat::Color;
    m_Picture = std::make_shared<Texture>(width, height, pixelFormat);
    if (!HasDisplay()) return;
    const GLenum format = FormatOf(pixelFormat).Inside;
    // Stays 0 if the driver reports no sample counts, which turns multisampling off below.
    GLint most = 0;
    glGetInternalformativ(GL_RENDERBUFFER, format, GL_SAMPLES, 1, &most); // the highest number of samples comes first
    samples = std::min(samples, int(most));

    glGenFramebuffers(1, &m_Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, m_Framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_Picture->Handle(), 0);
    // Drawing then goes into a multisampled renderbuffer, and Finish copies the result into the
    // texture.
    if (samples > 1) {
        glGenFramebuffers(1, &m_SampledFramebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, m_SampledFramebuffer);
        glGenRenderbuffers(1, &m_SampledColor);
        glBindRenderbuffer(GL_RENDERBUFFER, m_SampledColor);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_SampledColor);
    }
    // Attaches to the framebuffer bound last, the multisampled one if it exists. Colour and depth
    // must have the same number of samples, or the framebuffer is incomplete.
    if (hasDepth) {
        glGenRenderbuffers(1, &m_Depth);
        glBindRenderbuffer(GL_RENDERBUFFER, m_Depth);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, GL_DEPTH_COMPONENT24, width,
                                         height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, m_Depth);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        Log(Level::Error, "cannot draw into a texture of {0} × {1} pixels", width, height);
    // The code above has bound other framebuffers. Going back to the previous target lets a new
    // one be created in the middle of drawing.
    if (current)
        current->Begin(current->m_Part);
    else
        BeginWindow();
}

RenderTarget::~RenderTarget()
{
    // Comes before the display check so that `current` never points to a destroyed target.
    if (current == this) BeginWindow();
    if (!HasDisplay()) return;
    for (uint32_t* frame : {&m_Framebuffer, &m_SampledFramebuffer}) {
        if (*frame) glDeleteFramebuffers(1, frame);
    }
    for (uint32_t* buffer : {&m_Depth, &m_SampledColor}) {
        if (*buffer) glDeleteRenderbuffers(1, buffer);
    }
}

void RenderTarget::Begin() { Begin({float(Width()), float(Height())}); }

void RenderTarget::Begin(Vec2 part)
{
    // Set even without a display, because CurrentSize reads both. Finish copies just this part, so
    // Begin must come before it.
    current = this;
    m_Part = part;
    if (!HasDisplay()) return;
    glBindFramebuffer(GL_FRAMEBUFFER, m_SampledFramebuffer ? m_SampledFramebuffer : m_Framebuffer);
    glViewport(0, 0, int(part.X), int(part.Y));
}

void RenderTarget::Finish()
{
    if (!HasDisplay()) return;
    if (m_SampledFramebuffer) {
        // The scissor rectangle would also clip the copy. The test stays off afterwards.
        glDisable(GL_SCISSOR_TEST);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, m_SampledFramebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_Framebuffer);
        const int width = int(m_Part.X), height = int(m_Part.Y);
        // Merges the samples of each pixel. For this, both rectangles must be the same, so the
        // copy cannot scale.
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, m_Framebuffer); // ReadPicture can then read the result
}

void RenderTarget::BeginWindow()
{
    current = nullptr;
    if (!HasDisplay()) return;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    const Vec2 size = WindowSize();
    glViewport(0, 0, int(size.X), int(size.Y));
}

// Gives the part in use, not the whole texture: after Begin({512, 256}) on a target of 1024 × 1024
// it is 512 × 256.
Vec2 RenderTarget::CurrentSize() { return current ? current->m_Part : WindowSize(); }

}
