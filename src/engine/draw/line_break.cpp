#include "engine/draw/line_break.h"

#include <iterator>
#include <string_view>

namespace game {
namespace {

constexpr std::u32string_view kNeverFirst = U"、。，．・：；？！）」』】〉》〕］｝”’ー々…—～％℃!),.:;?]}%";
constexpr std::u32string_view kNeverLast = U"（「『【〈《〔［｛“‘￥＄([{$";
// Chinese may break anywhere, but a title or button looks odd where one of these does.
constexpr std::u32string_view kWords =
    U"英雄 伤害 攻击 奖励 宝石 公会 装备 等级 碎片 战斗 获得 "
    U"积分 已经 选择 生命 购买 每天 领取 敌人 玩家 开始 达到 "
    U"全部 提高 队伍 礼物 招募 所有 宝箱 神器 需要 竞技 技场 "
    U"商店 次数 免费 位置 今天 更多 剩余 魂石 灯笼 持续 恢复 "
    U"奖品 对决 使用 首领 他们 现在 要塞 通过 东西 什么 阵容 "
    U"阵营 每日 继续 离开 技能 击败 关卡 消耗 成员 水晶 金币 "
    U"活动 雕像 决赛 挑战 幸运 加入 附近 邮件 赛季 账号 最后 "
    U"小时 怪物 赢得 自己 时间 回合 这些 我们 拥有 受到 材料 "
    U"背包 守卫 体力 营地 朋友 战力 对手 准备 世界 进度 护甲 "
    U"矿石 游戏 愿望 完成 传说 降低 返还 治疗 剧院 物资 试炼 "
    U"经验 士气 选手 观众 舞台 速度 灯油 沉默 伙伴 一切 轻声 "
    U"声细 细语 规矩 讲述 翻开 戳破 哪儿 上场 看得 得到 ";

// Written without blanks between words. Korean has them.
bool StandsAlone(char32_t c) {
  return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) ||
         (c >= 0x20000 && c < 0x40000);
}

bool IsWord(char32_t first, char32_t second) {
  const char32_t pair[] = {first, second};
  return kWords.find({pair, std::size(pair)}) != kWords.npos;
}

constexpr char32_t kNoMarkup = 0x200B;  // stands in names such as "[u]Anna", and parts nothing

bool IsLetter(char32_t c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c >= 0xC0; }

}  // namespace

bool CanBreakBetween(char32_t before, char32_t after) {
  if (IsBlank(after)) return false;  // blanks stay at the end of the line
  if (IsBlank(before)) return before != kNoMarkup;
  if (before == '-') return IsLetter(after);
  return (StandsAlone(before) || StandsAlone(after)) && kNeverLast.find(before) == kNeverLast.npos &&
         kNeverFirst.find(after) == kNeverFirst.npos && !IsWord(before, after);
}

}  // namespace game
