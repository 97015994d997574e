/*
 * Empty bodies: InitData ignores the round, and HandleMsg reports false.
 */
#include "rummy/gin10/results/gin_board.h"

namespace cr {

void ginJiesuanView::InitData(const ginJiesuanData&) {}

bool ginJiesuanView::HandleMsg(int, eMsg, const Extra&) {
    return false;
}

}  // namespace cr
