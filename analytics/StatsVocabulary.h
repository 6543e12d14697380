#pragma once

// The names of actions and properties, as analytics services receive them.

// clang-format off
#define STATS_ACTIONS(X) \
    X(panic) X(install) X(load_step_complete) X(load_step_failed) X(load_complete) X(command_failed) \
    X(view_end_of_league_sequence) X(version_update_required) X(forced_restart) X(interstitial_planner_prompt) \
    X(interstitial_not_ready_to_show) X(interstitial_attempt_to_show) X(interstitial_impression) \
    X(interstitial_penalty_box) X(interstitial_impression_failed) X(interstitial_impression_ecpm) \
    X(interstitial_impression_ecpm_highcpm) X(interstitial_clicked) X(interstitial_load_started) \
    X(interstitial_load_succeeded) X(interstitial_load_failed) X(interstitial_load_started_highcpm) \
    X(interstitial_load_succeeded_highcpm) X(interstitial_load_failed_highcpm) X(rewarded_not_ready_to_show) \
    X(rewarded_attempt_to_show) X(rewarded_impression) X(rewarded_failed) X(rewarded_impression_ecpm) \
    X(rewarded_impression_ecpm_highcpm) X(rewarded_clicked) X(rewarded_load_started) X(rewarded_load_succeeded) \
    X(rewarded_load_failed) X(rewarded_load_started_highcpm) X(rewarded_load_succeeded_highcpm) \
    X(rewarded_load_failed_highcpm) X(gp_intro_dialog) X(gp_view_milestones) X(gp_claim_milestone) \
    X(gp_cashout_intend) X(gp_cashout_select) X(banner_impression) X(banner_impression_ecpm) X(mrec_impression) \
    X(mrec_impression_ecpm) X(native_impression) X(native_load_started) X(native_load_succeeded) \
    X(native_load_failed) X(native_impression_ecpm) X(banner_clicked) X(mrec_clicked) X(app_open_ad_impression) \
    X(app_open_ad_impression_ecpm) X(app_open_ad_clicked) X(app_open_ad_load_started) \
    X(app_open_ad_load_succeeded) X(app_open_ad_load_failed) X(ad_rev_milestone) X(ad_rev_50_cents_unique) \
    X(dau) X(ftue_3x3_view) X(ftue_3x3_completed) X(ftue_3x3_congratulations) X(iap_transaction_initiated) \
    X(iap_transaction_completed) X(iap_transaction_failed) X(iap_validation_failed) \
    X(iap_transaction_failed_no_mapping) X(subscription_transaction_initiated) \
    X(subscription_transaction_completed) X(subscription_transaction_failed) X(subscription_validation_failed) \
    X(subscription_transaction_failed_no_mapping) X(subscription_estimated_spend) X(subscription_renewal) \
    X(subscription_retry_validation) X(iap_catalog_loaded) X(iap_catalog_failed) X(ftue_complete) X(ftue_start) \
    X(ftue_action) X(adjust_attribution_changed) X(econ_resource_earned) X(econ_resource_spent) X(econ_wallet) \
    X(leagues_start_tutorial) X(leagues_complete_tutorial) X(leagues_add_points) \
    X(leagues_view_how_to_earn_points) X(leagues_view_main_dialog) X(leagues_view_end_week_sequence) \
    X(leagues_view_divisions) X(leagues_view_end_sequence) X(leagues_booster_view_screen) X(boost_activated) \
    X(att_prompt) X(att_prompt_soft_accept) X(att_prompt_soft_cancel) X(att_native_result) X(att_result) \
    X(cmp_consent_result) X(cmp_privacy_settings_result) X(achievements_claim) X(achievements_communication) \
    X(achievements_level_up) X(achievements_view_screen) X(achievements_welcome_pop_up) \
    X(achievements_complete_tutorial) X(achievements_view_trophy_room) X(motd_view) X(motd_click) \
    X(xpromo_viewed) X(xpromo_dismissed) X(xpromo_clicked) X(profile_updated) X(application_start) \
    X(application_suspend) X(application_resume) X(popup_opened) X(popup_closed) X(daily_puzzle_start) \
    X(daily_puzzle_retry) X(daily_puzzle_resume) X(daily_puzzle_complete) X(shop_change_tab) \
    X(shop_begin_currency_purchase) X(shop_begin_iap_purchase) X(shop_iap_not_loaded) X(create_team) \
    X(teams_join) X(teams_leave) X(teams_join_request) X(teams_request_create) X(teams_request_donate) \
    X(teams_request_claim) X(progressive_ltv_new_bar) X(cashout_failed) X(cashout_completed) X(cashout_request) \
    X(lto_view) X(level_complete) X(level_start) X(powerup_gumdrops) X(powerup_bullseye) X(powerup_rockets) \
    X(powerup_bunnies) X(play_incorrect_word) X(play_word) X(daily_bonus_eligible) X(daily_bonus_claim) \
    X(bonus_word_capped) X(request_click) X(request_send) X(chat_send_message) X(chat_receive_message) \
    X(chat_send_canned_message) X(chat_receive_canned_message) X(pn_prompt) X(pn_prompt_result) \
    X(event_reward_claimed) X(event_dialog_shown) X(save_state_failed) X(experiment_device_restricted) \
    X(low_memory_alert) X(fps) X(att_reminder_result) X(game_started) X(game_finished) X(turn_finished) \
    X(match_popup_received) X(view_pay_to_keep_streak) X(view_second_chance) X(d1_retainer) X(tutorial_complete) \
    X(watched_interstitial_count) X(watched_rv_count) X(watched_rv_unique) X(watched_rv_5_unique) \
    X(match_initiated) X(played_1_turn) X(played_2_turns) X(played_3_turns) X(played_10_turns) \
    X(played_18_turns) X(played_19_turns) X(played_22_turns) X(played_24_turns) X(played_40_turns) \
    X(played_50_turns) X(played_60_turns) X(played_70_turns) X(played_80_turns) X(played_90_turns) \
    X(played_110_turns) X(played_120_turns) X(played_130_turns) X(played_200_turns) X(played_20_turns_day_one) \
    X(played_40_turns_day_one) X(played_60_turns_day_one) X(played_80_turns_day_one) X(completed_3_boards) \
    X(itt_5) X(itt_10) X(itt_18) X(itt_24) X(itt_50) X(achievements_level_up_5) X(achievements_level_up_6) \
    X(achievements_level_up_7) X(achievements_level_up_8) X(achievements_level_up_9) X(achievements_level_up_10) \
    X(achievements_level_up_11) X(achievements_level_up_12) X(achievements_level_up_15) \
    X(achievements_level_up_16) X(achievements_level_up_17) X(achievements_level_up_18) \
    X(achievements_level_up_20) X(achievements_level_up_22) X(achievements_level_up_24) \
    X(achievements_level_up_25) X(achievements_level_up_26) X(achievements_level_up_28) \
    X(achievements_level_up_30) X(achievements_level_up_32) X(view_weekend_tourney_ui) X(share_send) \
    X(share_activate) X(chest_opened) X(skip_tutorial) X(duels_left_game) X(view_rv_before_turn) \
    X(discount_granted) X(auth_login_succeeded) X(auth_login_failed) X(daily_bonus_rv_ladder_claimed) \
    X(daily_bonus_rv_ladder_view) X(freecash_view_popup) X(freecash_sign_up) X(view_invite_friends) \
    X(invite_friends_completed) X(invite_friends_credited) X(view_high_cpm_rv) X(view_daily_reward) \
    X(events_welcome_pop_up) X(seasonal_event_icons_claimed) X(solo_mode_exit) X(share_solo_challenge) \
    X(view_events_tab) X(duel_journey_enter) X(duel_journey_play) X(duel_journey_view_pay_to_continue) \
    X(view_seasonal_event_continue_pop_up) X(view_seasonal_event_end_pop_up) \
    X(view_seasonal_event_leaderboard_pop_up) X(view_solo_streak_pop_up) X(view_low_coins_deal) \
    X(view_cosmetics_inventory) X(view_cosmetics_collection) X(cosmetics_currency_earn) \
    X(cosmetics_currency_spent) X(cosmetics_premium_earn) X(cosmetics_view_tutorial) X(cosmetics_unlocked) \
    X(view_collection_end_popup) X(ftue_dj_continue_turn) X(ftue_dj_continue_wordmaster) X(ftue_dj_play) \
    X(ftue_dj_claim) X(ftue_dj_next_duel) X(ftue_dj_play_now) X(view_dj_hard_mode) X(view_dj_bosses_beaten) \
    X(tap_shortcut) X(view_match_summary) X(solo_journey_enter) X(solo_journey_start_match) \
    X(solo_journey_win_match) X(teams_start_tutorial) X(teams_complete_tutorial) X(teams_welcome_pop_up) \
    X(pap_view_ui) X(pap_play) X(pap_exit_game) X(pap_pay_to_continue) X(view_pap_reminder_pop_up) \
    X(bundle_view) X(new_feature_pop_up) X(feature_unlocked) X(travel_view_new_pop_up) \
    X(travel_view_how_to_pop_up) X(travel_view_ui) X(travel_select_location_show) \
    X(travel_select_location_select) X(travel_buy_square) X(travel_picture_pop_up) X(travel_diary_enter) \
    X(travel_open_shop) X(travel_currency_earn) X(wordly_play) X(wordly_exit) X(fix_sub_details_key) \
    X(view_share) X(friend_list_intro_pop_up) X(friend_list_view_ui) X(friend_list_new_friend_pop_up) \
    X(friend_list_remove_friend) X(friend_list_add_friend) X(friend_play) X(login_calendar_view_ui) \
    X(login_calendar_claim) X(survivor_view_ui) X(survivor_play) X(survivor_start_round) X(survivor_end_round) \
    X(survivor_view_buy_back_in) X(survivor_end_match) X(survivor_new_feature_popup) \
    X(survivor_leaderboard_points) X(piggy_view_ui) X(piggy_filling) X(cosmetics_buy_part) \
    X(view_wordly_streak_pop_up) X(solo_meta_reward_bounce) X(solo_meta_reward_claim) X(pass_view_ui) \
    X(pass_unlock_checkpoint) X(pass_complete_challenge) X(pass_claim_challenge) X(pass_tap_challenge) \
    X(pass_view_premium_ui) X(pass_get_cosmetic) X(pass_new_feature_popup) X(pass_end_popup) X(view_vip_popup) \
    X(view_vip_rv_popup) X(notification) X(view_fb_reminder) X(solo_powerup_prompt) X(weekend_tourney_view_ui) \
    X(weekend_tourney_end_pop_up) X(view_shop) X(shop_claim_free_gems) X(shop_buy_premium_tile) \
    X(shop_buy_normal_tile) X(faq_view_ui) X(faq_enter_question) X(faq_helpful) X(welcome_back_view_ui) \
    X(welcome_back_claim) X(begin_session) X(shoptile_new_feature_popup) X(endless_treasure_view_ui) \
    X(endless_treasure_claim) X(view_rating_popup) X(game_state_fixed) X(view_profile) X(buy_new_avatar) \
    X(tap_new_avatar) X(infinite_roulette_view_ui) X(infinite_roulette_spin) X(infinite_roulette_collect) \
    X(infinite_roulette_respin) X(infinite_roulette_close) X(brain_select_view) X(brain_select) \
    X(brain_training_completed) X(brain_training_finished) X(brain_select_again) X(view_wpt_qualified) \
    X(view_wpt_started) X(view_wpt_over) X(view_board_size_reminder) X(pass_remider_view) \
    X(welcome_pack_view_popup) X(welcome_pack_buy_build_bundle) X(view_extend_no_ads_bundle) \
    X(custom_avatar_view_bundle) X(custom_avatar_upload) X(custom_avatar_report) X(emoji_explanation) \
    X(emoji_open_dropdown) X(emoji_sent) X(emoji_get_more) X(emoji_buy) X(lobby_loaded_matches_available) \
    X(initial_login_screen_shown) X(race_start_view) X(race_start) X(race_finish) X(avatars_new_popup) \
    X(daily_varav_play) X(daily_varav_hint) X(daily_varav_set_word) X(daily_varav_lose) X(daily_varav_win) \
    X(daily_varav_out_of_time) X(daily_varav_view_pay_to_continue) X(game_finished_roulette_view) \
    X(game_finished_roulette_spin) X(jumble_view_info) X(jumble_daily_puzzle_play) X(jumble_daily_puzzle_win) \
    X(jumble_hint) X(jumble_reveal) X(jumble_weekly_puzzle_play) X(jumble_weekly_puzzle_win) \
    X(shop_claim_free_coins) X(shop_buy_tile) X(shop_buy_avatar) X(sky_quest_started) \
    X(sky_quest_level_complete) X(sky_quest_level_failed) X(sky_quest_round_finished) X(sky_quest_try_again) \
    X(sky_quest_skip_cooldown) X(xpromo_varav_view) X(match_create_failure) X(match_limit_shown) \
    X(itt_high_impression_5) X(itt_high_impression_10) X(itt_high_impression_15) X(rv_high_impression_1) \
    X(rv_high_impression_5) X(rv_high_impression_10) X(achievements_level_up_3) X(achievements_level_up_14) \
    X(achievements_level_up_2) X(game_limit_prompt) X(game_limit_watch) X(crown)

#define STATS_PROPS(X) \
    X(sample) X(kingdom) X(phylum) X(clazz) X(order) X(family) X(level_id) X(message) X(error) X(mistakes_made) \
    X(interstitial_planner_type) X(interstitial_planner_context) X(is_interstitial_ready) \
    X(is_highcpm_interstitial_ready) X(is_rewarded_video_ready) X(is_highcpm_rewarded_video_ready) X(details) \
    X(can_show_ads) X(vendor_consent_count) X(vendor_legitimate_interest_count) X(purpose_consent_count) \
    X(purpose_legitimate_interest_count) X(publisher_consent_count) X(publisher_legitimate_interest_count) \
    X(publisher_custom_purposes_consent_count) X(publisher_custom_purposes_legitimate_interest_count) \
    X(total_consent_count) X(total_legitimate_interest_count) X(user_consented_ids_count) X(disclosed_ids_count) \
    X(error_details) X(mediation_error) X(mediation_message) X(mediation_error_details) X(action) X(load_time) \
    X(command_type) X(command_name) X(suspended_seconds) X(mediation_app_key) X(placement) X(ad_id) \
    X(reward_type) X(match_trigger) X(reward_count) X(prompt_reason) X(trigger) X(waterfall) X(estimated_ecpm) \
    X(mediation_waterfall_name) X(mediation_test_name) X(mediation_latency) X(mediation_dsp_name) \
    X(daily_ad_view) X(faux_itt_rv) X(faux_itt_hcpm_rv) X(banner_width) X(banner_height) X(banner_aspect_ratio) \
    X(screen_width) X(screen_height) X(screen_aspect_ratio) X(ad_platform) X(ad_source) X(ad_unit_name) \
    X(ad_format) X(currency) X(value) X(level) X(is_subscriber) X(is_facebook_connected) X(team_type) \
    X(team_policy) X(team_required_level) X(team_name) X(team_emblem) X(usd_pennies) X(success) X(order_id) \
    X(team_player_count) X(entity_template_name) X(ad_mediated_error) X(ad_mediated_error_code) X(product_id) \
    X(msrp) X(local_price) X(local_currency) X(tx_error) X(tx_error_message) X(tx_error_code) X(tx_id) \
    X(adgroup) X(adid) X(ad_campaign) X(ad_creative) X(ad_network) X(clickLabel) X(trackerName) X(trackerToken) \
    X(source) X(additional_source) X(primary_source) X(quantity) X(exchanged_quantity) \
    X(exchanged_entity_template_name) X(new_value) X(coins) X(premium_currency) X(score_currency) \
    X(coin_spray_currency) X(bullseye_currency) X(letter_spray_currency) X(letter_reveal_currency) X(season_id) \
    X(position) X(result) X(next_league) X(points) X(status) X(context) X(accepted) X(could_show_reminder) \
    X(saw_reminder) X(achievement_milestone) X(xp_granted) X(motd_id) X(template_) X(action_type) X(action_url) \
    X(stars) X(id) X(for_app_id) X(name) X(photo) X(tab_name) X(item_id) X(revealed_letters_count) X(word) \
    X(word_type) X(request_type) X(length) X(event_type) X(reward_tier) X(event_template) X(experiment_name) \
    X(tier_name) X(progressive_ltv_bar) X(total_turns) X(ltv_last_100_turns) X(ltv_per_turn) X(total_ads_ltv) \
    X(required_ltv_for_bar) X(runtime_memory_max) X(runtime_memory_current) X(runtime_memory_percent_used) \
    X(gc_memory_max) X(system_memory) X(graphics_memory) X(os_version) X(android_version) X(ios_version) \
    X(processor_count) X(processor_frequency) X(device_model) X(average_1) X(average_3) X(average_5) \
    X(average_10) X(chat_room_id) X(chat_room_type) X(gems) X(powerup_time_extend) X(powerup_swap) \
    X(powerup_super_swap) X(powerup_hint) X(solo_powerup_letters5) X(solo_powerup_letters10) \
    X(solo_powerup_hint) X(solo_powerup_wrong) X(game_mode) X(difficulty) X(opponent) X(game_id) \
    X(table_entity_template) X(table_localized_name) X(score) X(opponent_score) X(disposition) X(match_source) \
    X(gems_stake_spent) X(elo) X(opponent_elo) X(letters_placed_correctly) X(letters_attempted) X(points_won) \
    X(words_completed) X(bonus_x2) X(bonus_p5) X(trashed_letters) X(letters_placed_incorrectly) \
    X(time_remaining) X(type) X(average) X(min) X(leagues_booster_quantity) X(current_streak) \
    X(partial_your_score) X(partial_their_score) X(turn_submission_failed) X(opportunity_type) \
    X(discount_percentage) X(duration_seconds) X(duration_days) X(trial_duration_days) X(auth_provider) \
    X(cancelled) X(switched_accounts) X(index) X(milestone) X(gifts_selected) X(solo_stars) \
    X(num_seasonal_icons) X(time_played_seconds) X(boss) X(progress) X(actual_level) X(lives_left) \
    X(levels_left) X(bot_difficulty) X(icons_collected) X(collection) X(match_count) X(levels) X(puzzle_size) \
    X(xp) X(location_id) X(location_id_01) X(location_id_02) X(location_id_03) X(squares_missing) X(attempts) \
    X(subscription_id) X(previous_key) X(new_key) X(day) X(reward) X(cosmetic) X(variant) X(tickets_left) \
    X(entry) X(round) X(opponents_left) X(goal_quantity) X(cost) X(filled_by) X(full) X(tile_id) \
    X(tile_complete) X(tile_parts_remaining) X(challenge_id) X(pass_currency_claimed) X(purchase_complete) \
    X(days_to_finish_pass) X(cosmetic_id) X(unclaimed_rewards) X(leaderboard_pts) X(choice) X(opened) X(amount) \
    X(total_points) X(letter_placed_points) X(round_won_points) X(placement_points) X(price) X(cost_currency) \
    X(cost_amount) X(badge_on) X(helpful) X(days_of_inactivity) X(collection_currency_005) \
    X(collection_currency_006) X(collection_currency_007) X(step) X(failed_count) X(gave_feedback) X(turns) \
    X(avatar_id) X(transaction_completed) X(training_length) X(continue_training) X(rank) \
    X(points_behind_leader) X(ads_free) X(purchase) X(user_id_reported) X(deck) X(emoji_id) \
    X(my_turn_match_count) X(their_turn_match_count) X(in_progress_match_count) X(completed_match_count) \
    X(new_bot_match_of_the_day_count) X(condition) X(limited_time) X(word_length) X(words_entered) X(reason) \
    X(winstreak) X(letters_during_week) X(bots_left) X(won)

#define STATS_USER_PROPS(X) \
    X(global_sample) X(is_globally_sampled) X(customUserId) X(ad_free) X(ad_free_time) X(ad_free_type) \
    X(ad_free_days_left) X(coins_balance) X(bl_version) X(is_release_build) X(days_since_install) X(iap_spent) \
    X(subs_spent) X(ads_spent) X(android_ad_id) X(ltv) X(iap_count) X(locale) X(TIS) X(TRVS) X(gp_cash) \
    X(gp_cash_claimed) X(gp_milestone_completed) X(engine_device_model) X(actual_league) X(push_notifs_on) \
    X(friends_quantity) X(att_status) X(cmp_can_request_ads) X(cmp_consent_status) \
    X(cmp_privacy_options_requirement_status) X(cmp_total_consent_count) X(cmp_total_legitimate_interest_count) \
    X(login) X(ugc_itt_freq) X(ugc_itt_unlock) X(ugc_rv_unlock) X(ugc_banner_unlock) X(ugc_hard_currency_sv) \
    X(ugc_powerup_cost_1) X(ugc_powerup_cost_2) X(ugc_powerup_cost_3) X(ugc_powerup_cost_4) X(ad_campaign) \
    X(ad_creative) X(ad_network) X(team_type) X(gems_balance) X(quibblets_score) X(xp_level) X(friends_invited) \
    X(did_attribute_install) X(username) X(email) X(system_memory_mb) X(cosmetics_tile_in_use) \
    X(cosmetics_avatar_in_use) X(cosmetics_board_status) X(collection_curr_001) X(collection_curr_002) \
    X(high_rv_loaded) X(high_itt_loaded) X(turns_played_features) X(travel_currency) X(travel_num_completed) \
    X(collection_curr_003) X(players_in_your_team) X(collection_curr_004) X(collection_curr_005) \
    X(collection_curr_006) X(collection_curr_007) X(friends_humans) X(friends_bots) X(release_build)
// clang-format on
