#pragma once
#include <string>
#include <vector>

#include "core/view_nodes.h"
#include "engine/node.h"
#include "net/answers.h"

namespace gin::role {
class AreaChangeS2C;
}

namespace cr {

class roleinfo_view_v2;

/// Where players choose how others see them.
class HeadPanel : public Component {
public:
    void OnCreate() override;
    void Open();

private:
    struct Head {
        int icon = 0;
        std::string url;  ///< of the account's own picture; it may have none
        bool isOwnPicture = false;
        std::string GetId() const { return isOwnPicture ? url : std::to_string(icon); }
    };
    void Fill();
    void Close();
    void ShowGender(int gender);
    void Choose(int index);
    void Confirm();
    void OnArea(const gin::role::AreaChangeS2C& answer);
    static void Wear(const Head& head);

    struct Nodes {
        Ref<Node> mask, close, confirm, row, rows;
        std::array<Ref<Node>, 2> genders, genderMarks;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    Answers mAnswers;
    std::vector<Head> mHeads;  ///< the rows
    int mChosen = -1, mGender = 0;
};

}  // namespace cr
