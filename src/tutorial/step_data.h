#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cards/card_value.h"

namespace cr {

enum class guideTriggerType { AutoTrigger, MessageTrigger, LocalTrigger, ButtonTrigger };

enum class guideType {
    NoOperator,
    ButtonClick,
    PickCard_DiscardPile,
    PickCard_NormalPile,
    MoveCard,
    GroupCards,
    VodiCard,
    PickCard_DiscardPile_Ry500,
    GroupCards_Ry500,
    GroupCards_MalayRy
};

/// One step of a lesson, as its file has it. What the file leaves out is 0, false or empty.
struct GuideLocalData {
    int trigger_type = 0, guide_type = 0;
    bool isNeedSendMsg = false;  ///< tells the lesson's server that the step has begun
    bool showPlayerName = false;
    std::string content_str;  ///< like btn_str, a key of the language
    bool showBtn = false;
    std::string btn_str;
    std::string itemData;  ///< what to do, see GuideItemData
    bool isShowGuide = false;
    bool isNeedMask = false, isCardHighLightObj = false;
    std::vector<std::string> highLightObjList;
    bool isPosGuideLeft = false, isGuideOffest = false;
    int guideOffset_x = 0, guideOffset_y = 0;
    bool isNeedThrowMsg = false;
    std::string localMsgId;
};

/// What the player must do. Each kind of step uses some of it.
struct GuideItemData {
    std::string btnAbsPath;
    bool isFinger = false;
    int offest_x = 0, offest_y = 0;
    std::string cardId, _desCardId;
    int targetIndex = 0;
    std::vector<std::string> cardsList;
};

struct TutorialFile {
    /// None for a damaged text, of which the log tells.
    static std::optional<std::vector<GuideLocalData>> Parse(std::string_view text);
    static std::optional<GuideItemData> ParseItem(std::string_view text);
    /// "Heart, 12, 0": the queen of hearts of the first pack. None, with a line in the log, for anything else.
    static std::optional<CardValue> GetCardValue(std::string text);
};

}  // namespace cr
