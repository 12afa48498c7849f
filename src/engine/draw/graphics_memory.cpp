#include "engine/draw/graphics_memory.h"

#include "engine/draw/context.h"

#include <epoxy/gl.h>

namespace engine {

int GraphicsMemoryMegabytes()
{
    if (!HasGraphicsCard()) return 0;
    GLint kilobytes[4] = {};
    if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info"))
        glGetIntegerv(0x9047, kilobytes); // 0x9047: GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX
    else if (epoxy_has_gl_extension("GL_ATI_meminfo"))
        glGetIntegerv(0x87FC, kilobytes); // 0x87FC: TEXTURE_FREE_MEMORY_ATI; all memory is free at the start
    return kilobytes[0] / 1024;
}

}
