#pragma once

/// What VK and Viber answer a request with.
struct extSocialResponse {
    char* m_data;
    char* m_id;
    char* m_from;
    char* m_to;
    char* m_message;
};
