#pragma once
#include "engine/draw/context.h"

#include <memory>

namespace engine {

enum class PixelFormat { Grey, Color, Float }; // 8 bits, 4 × 8 bits, 4 × 16-bit floats
// Smooth: uses smaller copies, for textures that are shown much smaller than they are.
enum class Filter { Nearest, Linear, Smooth };
enum class Wrap { Clamp, Repeat };

// A texture. Pixels start with the top row, so (0, 0) is the upper left corner.
class Texture {
public:
    Texture(int width, int height, engine::PixelFormat pixelFormat = engine::PixelFormat::Color,
            const void* data = nullptr, Filter filter = Filter::Linear, Wrap wrap = Wrap::Clamp);
    explicit Texture(const Picture& picture, Filter filter = Filter::Linear, Wrap wrap = Wrap::Clamp);
    ~Texture();
    Texture(const Texture&) = delete;

    // Replaces a rectangle of the texture. `data` has no gaps between rows.
    void Update(int x, int y, int width, int height, const void* data);
    void SetFilter(Filter filter, Wrap wrap = Wrap::Clamp);
    int Width() const { return m_Width; }
    int Height() const { return m_Height; }
    uint32_t Handle() const { return m_Handle; } // OpenGL name; 0: no display

    // Creates a texture from the file of an asset.
    static std::shared_ptr<Texture> Read(const std::string& name, std::string_view bytes);
    static const std::shared_ptr<Texture>& White(); // returns a texture of a single white pixel

private:
    int m_Width, m_Height;
    engine::PixelFormat m_Format;
    uint32_t m_Handle = 0;
};
using TextureRef = std::shared_ptr<Texture>;

// A texture to draw into instead of the window. With `samples` > 1 edges are smooth, and the texture is only complete
// after `Finish`.
class RenderTarget {
public:
    RenderTarget(int width, int height, bool hasDepth = true, int samples = 0,
                 engine::PixelFormat pixelFormat = engine::PixelFormat::Color);
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;

    void Begin();          // makes this the target of all drawing until the next Begin
    void Begin(Vec2 part); // the same, but uses only a part of this size, in the lower left corner
    void Finish();
    const TextureRef& Picture() const { return m_Picture; }
    int Width() const { return m_Picture->Width(); }
    int Height() const { return m_Picture->Height(); }

    static void BeginWindow();
    static Vec2 CurrentSize();

private:
    TextureRef m_Picture;
    Vec2 m_Part; // size in pixels of the part in use
    uint32_t m_Framebuffer = 0, m_Depth = 0, m_SampledFramebuffer = 0, m_SampledColor = 0;
};

}
