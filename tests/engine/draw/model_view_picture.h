/*
 * Reads a model view's texture back by drawing it, flipped vertically, into a render target of the
 * same size.
 */
#pragma once
#include "engine/draw/model_view.h"

// Returns the picture of a model view, top row first.
inline engine::Picture PictureOf(const engine::ModelView& view)
{
    using namespace engine;
    RenderTarget read(int(view.Size().X), int(view.Size().Y), false);
    Program copy("copy",
                 "void main() { vec2 p = vec2(gl_VertexID % 2 * 4 - 1, gl_VertexID / 2 * 4 - 1);"
                 "gl_Position = vec4(p, 0.0, 1.0); }",
                 "uniform sampler2D From; out vec4 color;"
                 "void main() { color = texelFetch(From, ivec2(gl_FragCoord.x, float(textureSize(From, 0).y) - "
                 "gl_FragCoord.y), 0); }");
    // There is no vertex data. The shader turns the vertex numbers 0 to 2 into (-1, -1), (3, -1)
    // and (-1, 3), one triangle that covers the whole target.
    Geometry all(4, {});
    read.Begin();
    SetDrawState({});
    copy.Set("From", *view.Picture(), 0);
    all.Draw(0, 3);
    read.Finish();
    Picture picture = ReadPicture();
    RenderTarget::BeginWindow();
    return picture;
}
