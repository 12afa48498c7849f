#pragma once
#include "engine/motion/model.h"

#include <array>
#include <string>
#include <vector>

// Draws models without a graphics driver, for portraits and for overviews of all figures.
namespace pack {

struct Picture {
    Picture(int width, int height, std::array<uint8_t, 4> fill = {0, 0, 0, 0})
        : Width(width), Height(height), Pixels(size_t(width * height), fill)
    {}
    void Draw(const Picture& other, int x, int y); // draws `other` on top
    Picture Outlined(float width, std::array<uint8_t, 3> color) const;
    std::string Png() const;

    int Width, Height;
    std::vector<std::array<uint8_t, 4>> Pixels; // RGBA values, top row first
};

// A camera and its light.
struct PictureCamera {
    engine::Vec3 Position, Target;
    float Height = 2;                      // visible height at the target, in metres
    bool IsOrthographic = false;           // true: draws without perspective
    engine::Vec3 Sun{-0.45f, 0.8f, 0.55f}; // direction towards the light
    engine::Color SunColor{1.17f, 1.05f, 0.88f, 1}, Ambient{0.52f, 0.56f, 0.68f, 1};
    float Outline = 0;         // minimum difference in depth, in metres, at which an outline is drawn; 0: no outlines
    bool IsSilhouette = false; // true: draws figures as black shapes
};

// A model to draw. `ModelPose` is its pose, with the bones in model space; see ToModelSpace.
struct PosedModel {
    const engine::ModelData* Model;
    engine::Pose ModelPose;
    engine::Matrix Transform;
};
Picture DrawFigures(const std::vector<PosedModel>& figures, const PictureCamera& camera, int width, int height);

}
