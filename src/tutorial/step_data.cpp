/*
 * Turns a lesson's JSON text into its steps, the JSON text nested in a step into what the player
 * must do, and a comma-separated card name into a card value. Both JSON readers run inside one
 * guard, which turns the library's exceptions into a log line and an empty optional. Card names
 * are taken apart by hand, without the guard.
 */
#include "tutorial/step_data.h"

#include <algorithm>
#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/log.h"

namespace cr {
namespace {

using Json = nlohmann::json;

// A missing key or a null leaves the target as it was, so the initialisers in the structs serve as
// the defaults.
template <class T>
void Read(const Json& from, const char* key, T& to) {
    if (const auto i = from.find(key); i != from.end() && !i->is_null()) i->get_to(to);
}

GuideLocalData ReadStep(const Json& j) {
    GuideLocalData d;
    Read(j, "trigger_type", d.trigger_type);
    Read(j, "guide_type", d.guide_type);
    Read(j, "isNeedSendMsg", d.isNeedSendMsg);
    Read(j, "showPlayerName", d.showPlayerName);
    Read(j, "content_str", d.content_str);
    Read(j, "showBtn", d.showBtn);
    Read(j, "btn_str", d.btn_str);
    Read(j, "itemData", d.itemData);
    Read(j, "isShowGuide", d.isShowGuide);
    Read(j, "isNeedMask", d.isNeedMask);
    Read(j, "isCardHighLightObj", d.isCardHighLightObj);
    Read(j, "highLightObjList", d.highLightObjList);
    Read(j, "isPosGuideLeft", d.isPosGuideLeft);
    Read(j, "isGuideOffest", d.isGuideOffest);
    Read(j, "guideOffset_x", d.guideOffset_x);
    Read(j, "guideOffset_y", d.guideOffset_y);
    Read(j, "isNeedThrowMsg", d.isNeedThrowMsg);
    Read(j, "localMsgId", d.localMsgId);
    return d;
}

/// The library throws at whatever has the wrong type.
template <class F>
auto Guard(std::string_view text, F read) -> std::optional<decltype(read(Json()))> {
    try {
        // One bad value voids the whole text: ten steps with a string in the last one's
        // guideOffset_x give none, not nine.
        return read(Json::parse(text));
    } catch (const Json::exception& e) {
        LogError("a lesson's steps are damaged: {}", e.what());
        return {};
    }
}

// The whole text must be a number: "12" gives 12, while "", "12a", "+1" and a number too large for
// int give none.
std::optional<int> Number(std::string_view text) {
    int number = 0;
    const char* end = text.data() + text.size();
    const auto [at, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && at == end ? std::optional(number) : std::nullopt;
}

}  // namespace

std::optional<std::vector<GuideLocalData>> TutorialFile::Parse(std::string_view text) {
    return Guard(text, [](const Json& file) {
        std::vector<GuideLocalData> steps;
        // Unlike a key within a step, this one must exist: at() throws without it. An empty list
        // is no error and gives an empty vector.
        for (const Json& step : file.at("guideLocalDatas")) steps.push_back(ReadStep(step));
        return steps;
    });
}

std::optional<GuideItemData> TutorialFile::ParseItem(std::string_view text) {
    return Guard(text, [](const Json& j) {
        GuideItemData d;
        Read(j, "btnAbsPath", d.btnAbsPath);
        Read(j, "isFinger", d.isFinger);
        Read(j, "offest_x", d.offest_x);
        Read(j, "offest_y", d.offest_y);
        Read(j, "cardId", d.cardId);
        Read(j, "_desCardId", d._desCardId);
        Read(j, "targetIndex", d.targetIndex);
        Read(j, "cardsList", d.cardsList);
        return d;
    });
}

std::optional<CardValue> TutorialFile::GetCardValue(std::string text) {
    std::erase(text, ' ');
    std::vector<std::string_view> parts;
    // The parts are views into the local copy of the text. Without a further comma, substr takes
    // all the rest and the loop ends.
    for (std::string_view rest = text;;) {
        const size_t comma = rest.find(',');
        parts.push_back(rest.substr(0, comma));
        if (comma == rest.npos) break;
        rest.remove_prefix(comma + 1);
    }
    if (parts.size() == 3) {
        constexpr std::string_view kSuits[] = {"Joker", "Club", "Diamond", "Spade", "Heart"};
        const auto named = std::ranges::find(kSuits, parts[0]);
        // A name counts by its position, so Heart is 4; any other text must be the number itself.
        const auto suit =
            named != std::end(kSuits) ? std::optional(static_cast<int>(named - kSuits)) : Number(parts[0]);
        const auto rank = Number(parts[1]), copy = Number(parts[2]);
        // With a rank below 16 and a suit below 8 the three don't overlap: "Heart, 12, 0" gives 12
        // + 16 * 4 + 0 = 76, and copy 1 of it 204.
        if (suit && rank && copy) return *rank + 16 * *suit + 128 * *copy;
    }
    LogError("配置错误: {}", text);
    return {};
}

}  // namespace cr
