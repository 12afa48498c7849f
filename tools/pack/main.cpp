#include "pack/frame.h"

#include <chrono>
#include <cstdio>

extern const std::vector<pack::SourceFile> PackCode;

int main(int count, char** arguments)
{
    if (count != 3) {
        std::fprintf(stderr, "pack CONTENT ASSETS\n");
        return 2;
    }
    try {
        const auto began = std::chrono::steady_clock::now();
        const pack::Packed packed = pack::Pack(arguments[1], arguments[2], pack::Rules, PackCode);
        for (const std::string& error : packed.Errors) std::fprintf(stderr, "%s\n", error.c_str());
        const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - began;
        if (packed.Ran > 0 || packed.Removed > 0) {
            std::printf("Content: %d of %d packed, %d assets new, %d removed, %.2f s\n", packed.Ran, packed.Jobs,
                        packed.Written, packed.Removed, seconds.count());
        }
        if (!packed.Errors.empty()) std::fprintf(stderr, "%zu mistakes in the content\n", packed.Errors.size());
        return packed.Errors.empty() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
