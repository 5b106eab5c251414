#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace MqttLib {

/// Stores values by topics, which may contain the wildcards "+" for one level and "#" for any number of levels.
///     tree.Add("chat/+/news", reader);
///     tree.CollectMatches("chat/game/news"); // returns reader
template <class T>
class TopicTree {
public:
    /// Does nothing if the topic already has the value.
    void Add(std::string_view topic, T value) {
        TopicNode* node = &rootNode;
        for (const std::string& level : Levels(topic)) {
            auto& child = node->children[level];
            if (!child) child = std::make_unique<TopicNode>();
            node = child.get();
        }
        AddTo(node->values, value);
    }

    /// Returns the values of all matching topics, without duplicates.
    std::vector<T> CollectMatches(std::string_view topic) const {
        std::vector<T> matches;
        Collect(rootNode, {}, Levels(topic), 0, matches);
        return matches;
    }

    /// Removes the value only from exactly this topic. Wildcards aren't applied.
    void Remove(std::string_view topic, const T& value) {
        TopicNode* node = &rootNode;
        for (const std::string& level : Levels(topic)) {
            const auto child = node->children.find(level);
            if (child == node->children.end()) return;
            node = child->second.get();
        }
        std::erase(node->values, value);
    }
    void RemoveAll(const T& value) { RemoveAll(rootNode, value); }
    void RemoveAll() { rootNode = {}; }

private:
    struct TopicNode {
        std::map<std::string, std::unique_ptr<TopicNode>> children;
        std::vector<T> values;
    };

    /// Splits the topic at "/". Keeps empty levels.
    static std::vector<std::string> Levels(std::string_view topic) {
        std::vector<std::string> levels;
        while (true) {
            const size_t end = topic.find('/');
            levels.emplace_back(topic.substr(0, end));
            if (end == std::string_view::npos) return levels;
            topic.remove_prefix(end + 1);
        }
    }
    static bool IsPattern(std::string_view level) { return level == "+" || level == "#"; }
    static void AddTo(std::vector<T>& list, const T& value) {
        if (std::find(list.begin(), list.end(), value) == list.end()) list.push_back(value);
    }

    static void Collect(const TopicNode& node, std::string_view name, const std::vector<std::string>& levels, size_t at,
                        std::vector<T>& matches) {
        if (at >= levels.size()) {
            for (const T& value : node.values) AddTo(matches, value);
            return;
        }
        if (name == "#") Collect(node, name, levels, at + 1, matches);
        for (auto& [level, child] : node.children) {
            if (level == levels[at] || IsPattern(level) || IsPattern(levels[at])) {
                Collect(*child, level, levels, at + 1, matches);
            }
            if (levels[at] == "#") Collect(*child, level, levels, at, matches);
        }
    }
    static void RemoveAll(TopicNode& node, const T& value) {
        std::erase(node.values, value);
        for (auto& [level, child] : node.children) RemoveAll(*child, value);
    }

    TopicNode rootNode;
};

}  // namespace MqttLib
