#include "windows/hero/HeroLabels.h"

#include "state/HeroData.h"
#include "tables/HeroTables.h"
#include "ui/FitText.h"
#include "ui/Pictures.h"
#include "ui/Texts.h"
#include "windows/hero/SkillWords.h"

static void showWords(const Form& window, const std::string& label, const std::string& words, int quality) {
    showFitting(window.find<engine::Text>(label), words);
    window.setTextColor(label, qualityColor(quality));
}

void showHeroName(const Form& window, const std::string& label, const HeroData* hero) {
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    if (!model) return window.setText(label, "");
    const int steps = hero->GetIntProperty(HeroProperty::AdvLevel);
    showWords(window, label, hero->GetName() + (steps ? " +" + std::to_string(steps) : ""),
              model->m_nQuality);
}

void showHeroName(const Form& window, const std::string& label, const HeroItemData* hero) {
    if (!hero) return window.setText(label, "");
    showWords(window, label, hero->m_strName, hero->m_nQuality);
}

void showLargeStars(engine::Node* place, int count, float step) {
    place->removeAllChildren();
    for (int i = 0; i < count; ++i) {
        engine::Sprite* star = engine::Sprite::create("ql_resource/image/common/xingxing_big.png");
        if (!star) return;
        star->setPosition((float(i) - float(count - 1) / 2) * step, 0);
        place->addChild(star);
    }
}

void showHeroSheet(const Form& window, const std::string& windowName, const HeroData* hero) {
    const std::string sheet = windowName + "/info/prop/";
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    auto value = [hero](int property) { return hero ? hero->GetIntProperty(property) : 0; };

    showHeroName(window, sheet + "name", hero);
    window.setText(sheet + "lv", value(HeroProperty::Level));
    const int needed = value(HeroProperty::MaxExp);
    window.setPercent(sheet + "levelprogress",
                      needed > 0 ? float(value(HeroProperty::Exp)) * 100 / float(needed) : 0);
    for (int i = 0; i < 5; ++i)
        window.setText(sheet + "prop/" + std::to_string(i), value(i + 1));
    window.setText(sheet + "zizhi", model ? model->m_nAptitude : 0);
    window.setText(sheet + "fighting", value(HeroProperty::Fighting));

    auto showPicture = [&](const std::string& name, const std::string& file) {
        window.setShown(sheet + name, !file.empty());
        if (!file.empty()) window.setImage(sheet + name, file);
    };
    showPicture("profession", model ? professionIcon(model->m_nProfession) : "");
    for (size_t i = 0; i < 2; ++i)
        showPicture("feature/" + std::to_string(i + 1),
                    model && i < model->m_vecFeature.size() ? model->m_vecFeature[i] : "");
}

SkillLook lookOfSkill(int skillId, int level) {
    const SkillWords words = wordsOf(skillId);
    return {words.name, words.icon, describeSkill(skillId, level)};
}
