/*
 * Holds compile-time strings, grouped by namespace, so that callers can name a UI package or a
 * language version without repeating its literal. They are plain character pointers: compare them
 * by content, for example through std::string_view, because == on two of them compares addresses.
 */
#pragma once

// Names of resources. core/constants.h has the constants that the game uses.
namespace game::Constant {

namespace UIPackageName {
// The only package here whose value differs from its identifier. The value is what must match the
// resource, so renaming a constant is harmless but editing its text is not.
inline constexpr const char* CommonCom = "Common";
inline constexpr const char* CommonRes = "CommonRes";
inline constexpr const char* Location = "Location";
inline constexpr const char* Icon_Common = "Icon_Common";
inline constexpr const char* Icon_Equip = "Icon_Equip";
inline constexpr const char* Icon_Role = "Icon_Role";
inline constexpr const char* Icon_Prop = "Icon_Prop";
inline constexpr const char* Icon_Monster = "Icon_Monster";
inline constexpr const char* Icon_Skill = "Icon_Skill";
inline constexpr const char* Icon_Talent = "Icon_Talent";
inline constexpr const char* Battle = "Battle";
inline constexpr const char* Spine = "Spine";
inline constexpr const char* Ui_Mall = "Ui_Mall";
inline constexpr const char* Ui_MallOpenBoxGift = "Ui_MallOpenBoxGift";
inline constexpr const char* Ui_RecruitProbabilityDetails = "Ui_RecruitProbabilityDetails";
inline constexpr const char* Ui_MenuReadyBattleForm = "Ui_MenuReadyBattleForm";
inline constexpr const char* Ui_RoleEquipCultivate = "Ui_RoleEquipCultivate";
inline constexpr const char* Ui_Recruit = "Ui_Recruit";
inline constexpr const char* Ui_BattlePass = "Ui_BattlePass";
inline constexpr const char* Ui_Signin = "Ui_Signin";
inline constexpr const char* Ui_FinishForm = "Ui_FinishForm";
inline constexpr const char* Ui_BattleTeaching = "Ui_BattleTeaching";
inline constexpr const char* Ui_PropCollectAnim = "Ui_PropCollectAnim";
inline constexpr const char* Ui_RelicForm = "Ui_RelicForm";
inline constexpr const char* Ui_RelicWear = "Ui_RelicWear";
inline constexpr const char* Ui_Setting = "Ui_Setting";
}

namespace Variant { // names for versions of resources in different languages
// Has the same text as ChineseSimplified, so a comparison by content cannot tell the two apart. A
// change of the default language needs a new value here only.
inline constexpr const char* Default = "zh-cn";
inline constexpr const char* English = "en-us";
inline constexpr const char* ChineseSimplified = "zh-cn";
inline constexpr const char* ChineseTraditional = "zh-tw";
inline constexpr const char* Korean = "ko-kr";
}

}
