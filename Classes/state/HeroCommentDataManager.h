#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_HeroComment;
class SC21914;

struct StruHeroCommentPanel {
    struct StruComment {
        int64_t m_llId = 0;
        std::string m_strRoleName;
        int m_nRoleLevel = 0;
        std::string m_strComment;
        int m_nLikeCount = 0;
        bool m_bPopular = false;
        bool m_bLiked = false;  // by the player
    };
    std::vector<StruComment> m_vecPopular;  // stand above the others
    std::vector<StruComment> m_vecComment;
    int m_nHeroTemplateId = -1;
    std::string m_strHeroName;
    int m_nOrderType = 0;  // 0 latest, 1 recommended
    int m_nPageNum = 0;
    int m_nPageSize = 10;
    bool m_bNoMore = false;  // the last page was empty
};

// What players have written about the hero that is being looked at, page by page.
class HeroCommentDataManager : public PlayerState, public vestra_win::Singleton<HeroCommentDataManager> {
public:
    const StruHeroCommentPanel& getPanel() const { return m_panel; }
    void InitParams() { m_panel = {}; }  // before the first page of another hero is asked for
    void UpdateHeroCommentPanel(const SC21914& page);
    void InsertHeroComment(const PB_HeroComment& comment);  // the player's own
    void SetLiked(int64_t commentId, int likeCount);

private:
    StruHeroCommentPanel m_panel;
};

inline HeroCommentDataManager& heroComments() {
    return *HeroCommentDataManager::m_pMySelf;
}
