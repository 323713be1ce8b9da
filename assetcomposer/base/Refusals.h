/*
 * Collects refusals through a pointer in the context and shows them when it ends: nothing for
 * none, the prompt itself for one, and a single critical box with a line for each when there are
 * more. The context must outlive it.
 */
#pragma once

#include "assetcomposer/base/BaseContext.h"
#include "common/environment/Questions.h"

namespace tessarine::assets {

/// During its life, all refusals wait for its end, which tells of them at once.
class Refusals {
public:
    // One at a time for each context: a second one would take over the pointer and leave it null
    // at its end.
    Refusals(BaseContext& context, QString title) : m_context(context), m_title(std::move(title)) {
        context.refusals = &m_refusals;
    }
    ~Refusals() {
        m_context.refusals = nullptr;
        if (m_refusals.size() == 1)
            m_context.prompts.ask(m_refusals.front());
        if (m_refusals.size() <= 1)
            return;
        QStringList reasons;
        for (const Prompt& refusal : m_refusals)
            reasons << (refusal.text + '\n' + refusal.details).trimmed().replace('\n', ' ');
        Prompt all{
            .severity = Severity::Critical, .title = m_title, .text = QString("Problems: %1").arg(reasons.size())};
        listNames(all, reasons);
        m_context.prompts.ask(all);
    }
    Q_DISABLE_COPY_MOVE(Refusals)

private:
    BaseContext& m_context;
    QString m_title;
    std::vector<Prompt> m_refusals;
};

} // namespace tessarine::assets
