#pragma once

#include <set>
#include <string>
#include <vector>

// Gathers the files of pictures that will soon be seen, each once, so that a worker can read them beforehand.
// What the tables lack is left out.
class PictureList {
public:
    void addPicture(const std::string& file);
    void addModel(int skeletonModelId);
    void addEffect(int effectId);
    void addEffects(const std::vector<int>& effectIds);
    void addWindow(const std::string& name);  // those that stand in its layout

    const std::vector<std::string>& files() const { return m_files; }  // in the order in which they came
    const std::set<int>& models() const { return m_models; }           // whose pictures are among them

private:
    std::vector<std::string> m_files;
    std::set<std::string> m_known;
    std::set<int> m_models;
};
