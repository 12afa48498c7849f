#pragma once
#include "engine/base/events.h"
#include "engine/base/fields.h"
#include "engine/base/lists.h"
#include "engine/base/loading.h"
#include "engine/base/log.h"
#include "engine/base/math.h"
#include "engine/base/name.h"
#include "engine/base/ref.h"
#include "engine/base/routine.h"
#include "engine/base/scope.h"
#include "engine/base/services.h"
#include "engine/base/text.h"

// Names of the engine that the game uses without `engine::`. Names from large headers are added where those are
// included.
namespace game {

using engine::Archive;
using engine::Color;
using engine::Contains;
using engine::DataRow;
using engine::DateTime;
using engine::Fire;
using engine::Format;
using engine::Has;
using engine::LoadGate;
using engine::Loading;
using engine::Log;
using engine::LogOnce;
using engine::Name;
using engine::OrderedMap;
using engine::Quat;
using engine::Ref;
using engine::Routine;
using engine::RunOnGameThread;
using engine::Scope;
using engine::The;
using engine::TimeSpan;
using engine::ToFloat;
using engine::ToInt;
using engine::Vec2;
using engine::Vec3;
using engine::Vec4;

// Objects that a routine can wait for with co_await.
using engine::EndOfFrame;
using engine::NextFrame;
using engine::NextStep;
using engine::RealSeconds;
using engine::Seconds;

}
