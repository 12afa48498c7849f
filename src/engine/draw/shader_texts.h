#pragma once
#include <map>
#include <string>

// What runs on the graphics card, in GLSL ES 3.00. programs.cpp puts the pieces together; LIT, OUTLINE, SILHOUETTE,
// FLAT or GHOST and STILL, SKINNED or BAKED are defined in each.
namespace engine {

extern const char* const CameraText;
extern const char* const CornerText;
extern const char* const OutlineText;
extern const char* const LightText;
extern const char* const LitText;
extern const char* const PlainText;
extern const char* const GhostText;
extern const char* const FlatCornerText;
extern const char* const FlatText;
extern const char* const PictureCornerText;
extern const std::map<std::string, std::string> PictureTexts; // over a whole picture, _MainTex

}
